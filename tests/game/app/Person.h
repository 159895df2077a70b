#pragma once

#include <iostream>
#include <map>

#include "engine/core/Event.h"
#include "game/app/Driver.h"
#include "ui/registry/ContentTypes.h"

namespace Game {

class Gameplay;

// A model of a person who plays. He looks for a number from where the last piece lies, and sees those that are nearer
// first. Once in a while he looks past it, or out of the window. He plays what the gallery shows first and he hasn't
// finished, and meets Spark when he introduces himself. HOUR=1 tells minute by minute what happens to him.
class Person {
public:
    // What his hand does is as long either way. Only the first drags each piece; the second is for weeks of play.
    enum class Hand { Drags, Places };
    explicit Person(Hand hand = Hand::Drags);

    // Minutes since the program started. He leaves earlier after so many pictures, and when he has finished them all.
    void PlayUntil(float minute, int mostPictures = 1000);
    static float Minute();
    // Sets the day and draws other lots.
    void SetDay(Engine::DateTime day) { driver.SetDay(day); }
    // As by the window's button: what he has done is kept.
    void Leave() { driver.Order("quit"); }

    int pieces = 0, pictures = 0, rewards = 0, pleasures = 0;
    std::map<std::string, int> offers; // of videos, by their names
    unsigned popups = 0;               // that he has read; a bit for each type
    float lastPieceMinute = 0;

private:
    void Wait(float seconds);
    void Tell(const std::string& event) const;
    void Enjoy(const std::string& event);
    void MindPopup();
    void LookAtResult();
    void ChoosePicture();
    void Play(Gameplay& screen);
    void PlacePiece(Gameplay& screen);

    const Hand hand;
    Driver driver{std::cout};
    Engine::Listening listening;
    int searches = 0;
    bool hasFinishedAll = false;
    Engine::Vector2 lastPlace{0};
};

}
