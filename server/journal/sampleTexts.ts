/**
 * Supplies the texts for the sample journal as plain tables that the sample writer loops over.
 * Dated rows count days back from today, so they never go stale. Written rows that would lie in
 * the future are skipped, but spoken ones are saved without that check, so a new one should be at
 * least a day old. In the anniversaries the position decides the year: a third text would be dated
 * three years back. The answers of a reflection are given in order, one to a question, and they
 * also form the kept page below the title.
 */
type Dated = [daysAgo: number, time: string, text: string];

// biome-ignore format: one entry a line.
export const written: Dated[] = [
  [0, '07:40', 'Fog over the harbour\n\nCould hear the ferry long before I saw it. Coffee on the windowsill, no phone.'],
  [1, '09:15', 'Slept eight hours and no headache. I keep being surprised by the same experiment.'],
  [1, '18:30', '# A Sunday kind of day\n\nWalked out to the end of the quay and back, then measured the kitchen wall **again**.\n\n- the shelf fits\n- the table does not\n- the plants will have to negotiate\n\nRang Mum afterwards. She wants pictures.'],
  [2, '20:10', 'Lentil soup for four days\n\nI have never once cooked the right amount of anything.'],
  [3, '08:20', 'Interview nerves\n\nWrote three questions of my own on a card. It helps to remember that I am choosing too.'],
  [3, '17:45', 'It went well, I think\n\nThey let me finish my sentences. I got lost in the second question, said so, and started again.\n\n> Take your time, we have booked the hour.'],
  [5, '22:05', 'Too late again. Tomorrow’s headache is being made right now.'],
  [6, '07:55', 'There it is. Water, a tablet, curtains half closed.'],
  [6, '19:20', 'Test ride\n\nThe green bicycle is heavier than it looks and I like it anyway.'],
  [7, '12:30', 'Lunch by the cranes\n\nA gull took the last third of it.'],
  [8, '16:00', '## Lisbon, so far\n\n1. a room in Alfama\n2. the slow train along the coast\n3. one whole day without a plan'],
  [10, '21:10', 'Packed the books\n\nEleven boxes. Found a train ticket from six years ago, and sat on the floor for a while.'],
  [11, '08:05', 'A polite no in the inbox. It stung until about the second coffee.'],
  [11, '13:40', 'Sent two more applications\n\nThe second letter sounded like me, for once.'],
  [11, '20:30', 'Ran five kilometres without looking at the watch.'],
  [11, '22:15', 'Rain on the skylight. I will miss that sound.'],
  [13, '19:00', 'Dinner at Marta’s\n\nShe says I talk about the harbour as if it were a person.'],
  [14, '10:25', 'Three van quotes, three different ideas of what a cubic metre is.'],
  [15, '15:10', 'Gave away the armchair\n\nA student carried it off on his head.'],
  [16, '09:45', 'Market early. The first rhubarb, at a price that I will not write down.'],
  [17, '21:35', 'Watched half a film and was content with that.'],
  [19, '07:30', 'Up before the alarm\n\nWrote the list for the week, then crossed out a third of it.'],
  [19, '18:50', 'Skin is itching again. New washing powder?'],
  [20, '20:20', 'Rewrote the CV\n\nOne page now. Everything I cut was something I was proud of, and it is better.'],
  [21, '12:10', 'Put a little aside for Lisbon. The bar moved, just.'],
  [22, '17:25', 'Saw the flat in daylight\n\nThe balcony gets the sun from two o’clock, and all of the wind.'],
  [23, '11:00', 'Pancakes, radio, nothing else to report.'],
  [25, '08:35', 'Short night, long head.'],
  [25, '19:55', 'Cancelled the evening and nobody minded. Worth remembering.'],
  [26, '21:00', 'A call with Jonas\n\nAn hour about nothing. We should not need a reason.'],
  [27, '13:15', 'Worked in the library. Other people’s quiet is easier than my own.'],
  [28, '18:05', 'Signed the lease\n\nMy hand was steadier than I was.'],
  [29, '10:40', 'Long walk along the dyke, wet feet, good mood.'],
  [30, '16:30', 'Repotted the basil, more out of hope than evidence.'],
  [32, '07:50', 'Dreamt that the new kitchen had no door.'],
  [32, '20:45', 'What I want from the next job\n\n- people who explain things\n- work that ends in the evening\n- a way there by bicycle'],
  [33, '19:10', 'Knee complained on the stairs. Took the hint.'],
  [34, '22:00', 'Finished the novel\n\nRead the last page twice so that it would not be over.'],
  [35, '12:50', 'The cellar is empty. I own four extension leads.'],
  [36, '15:20', 'Baked bread\n\nIt could prop a door open, but it tastes right.'],
  [38, '09:05', 'Waiting for an answer about the flat. Refreshing does not help.'],
  [39, '18:40', 'They said yes\n\nStood in the stairwell and laughed.'],
  [40, '21:25', 'Did the sums for the deposit three times. It holds.'],
  [41, '08:15', 'Frost on the inside of the window. One more reason.'],
  [42, '17:00', 'Viewing at the harbour\n\nSmall, crooked, and you can see the boats from the sink.'],
  [43, '11:35', 'Swimming, for the first time since summer.'],
  [44, '20:00', 'Made Grandma’s dumplings from memory. Memory had left out the salt.'],
  [46, '07:45', 'Decided to tell people that I am looking for work.'],
  [46, '19:30', 'Told two. Both knew somebody.'],
  [47, '22:20', 'Restless. Tidied a drawer.'],
  [48, '13:00', 'Another flat, another view of a wall.'],
  [49, '18:15', 'Learnt ten words of Portuguese, six of them cakes.'],
  [50, '10:10', 'Snow that did not settle\n\nThe children next door tried anyway.'],
  [52, '21:45', 'A flat sort of day. Writing it down so that the good ones have company.'],
  [53, '08:25', 'Stretching before coffee, day one.'],
  [54, '19:05', 'Stretching, day two, at seven in the evening.'],
  [55, '12:20', 'Counted what I spend on the bus. A bicycle pays for itself by autumn.'],
  [56, '16:45', 'Old photographs\n\nEverybody looks so sure of their haircut.'],
  [57, '09:30', 'Slow breakfast with Marta. She thinks I should just move.'],
  [59, '20:35', 'Looked at flats until my eyes hurt.'],
  [60, '07:35', 'Headache gone by itself after a walk.'],
  [61, '18:55', 'Soup, socks, early night.'],
  [63, '14:05', 'Cleared the desk down to the wood.'],
  [64, '21:15', 'Three wishes for the year\n\nLive near the water, find work I like, see Lisbon.'],
  [66, '11:20', 'Nothing planned, and all of it done.'],
  [69, '19:40', 'Starting this again\n\nA line a day would be plenty.'],
];

// biome-ignore format: one entry a line.
export const spoken: Dated[] = [
  [2, '08:45', 'Thinking aloud on the way to the market\n\nAsk the landlord about the second key, and whether the lighthouse shines into the bedroom.'],
  [18, '17:15', 'On the ferry\n\nWindy out here. I only wanted to say that today I feel sure about the move.'],
];

/** One year ago, and two. */
export const anniversaries = [
  'First day without a coat\n\nTook the long way home past the harbour and wondered who gets to live there.',
  'New desk, new colleagues\n\nForgot every name by lunch.',
];

/** The one without a title is unfinished. */
export const reflected = [
  {
    ago: 12,
    preset: 'decision',
    title: 'The bicycle or Lisbon first',
    answers: [
      'Whether to buy the bicycle now, or to fill the Lisbon pot first.',
      'I would ride every day. But the flights only get dearer, and I have promised myself this trip twice.',
      'Book the flights. The bicycle will still be there in May.',
    ],
  },
  {
    ago: 4,
    preset: 'evening-review',
    title: 'A day of small repairs',
    answers: [
      'Mending the lamp, and that it really came on.',
      'Sitting still to prepare for the interview. I found a great deal to dust.',
      'The forms for the change of address.',
    ],
  },
  {
    ago: 1,
    preset: 'open-check-in',
    answers: [
      'Tired in a good way, and a little on edge about the week.',
      'The move. I keep packing in my head.',
    ],
  },
];
