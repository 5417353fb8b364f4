/*
 * Fills a new journal with sample entries, voice notes and reflections, using the same classes as
 * the routes, so the data obeys the same rules as what a user saves. The texts give days relative
 * to today, which are turned into moments here, so the journal looks recent whenever it is
 * created. Recordings are stored before the entries that mention them, and reflections are played
 * through answer by answer.
 */
import { noteItems, voiceNoteItem } from '#/apps/journal/records.ts';
import { isCalendarDay } from '#/ui/dates/dates.ts';
import { instantAt } from '../days.ts';
import type { Sample } from '../family.ts';
import { sampleDays } from '../sampling.ts';
import { Entries } from './entries.ts';
import { addJournal } from './journals.ts';
import { Recordings } from './recordings.ts';
import { Reflections } from './reflections.ts';
import { anniversaries, reflected, spoken, written } from './sampleTexts.ts';

export const writeSampleJournal: Sample = (services, userId) => {
  const journal = addJournal(services, userId).id;
  const entries = new Entries(services, userId);
  const reflections = new Reflections(services, userId);
  const { today, day, at, isPast } = sampleDays(services);

  for (const [ago, time, text] of written) {
    // Today's texts may lie later than the present moment: an entry for 07:40 is left out if the
    // sample is made at 06:00.
    if (isPast(at(ago, time))) entries.add(journal, at(ago, time), noteItems(text));
  }
  anniversaries.forEach((text, index) => {
    // Only the year is changed. On 2026-03-09 the first text gets 2025-03-09 and the second
    // 2024-03-09.
    const date = `${Number(today.slice(0, 4)) - index - 1}${today.slice(4)}`;
    // On 29 February the year before has no such day: 2023-02-29 is skipped, not moved.
    if (!isCalendarDay(date)) return;
    entries.add(journal, instantAt(date, '20:15', services.zone), noteItems(text));
  });
  for (const [ago, time, text] of spoken) {
    const audio = { mimeType: 'audio/wav', duration: 2 };
    const asset = new Recordings(services, userId).add(
      journal,
      audio.mimeType,
      tone(audio.duration),
    );
    // The text is used both as the note and as the transcript, so a search finds it in either.
    entries.add(journal, at(ago, time), [...noteItems(text), voiceNoteItem(asset, audio, text)]);
  }
  for (const { ago, preset, answers, title } of reflected) {
    // Starting asks the first question, and each reply brings the next, so the answers must be
    // given in order.
    const { id } = reflections.start(journal, preset, day(ago));
    for (const content of answers) reflections.reply(id, { content });
    // Without a title the reflection stays a draft. The moment given lies on the reflection's own
    // day, so the entry gets 21:40 and not the 21:00 that keep falls back on.
    if (title) reflections.keep(id, [title, ...answers].join('\n\n'), at(ago, '21:40'));
  }
};

/** A soft note that fades out, as a WAV file with one byte per sample. */
function tone(seconds: number): Uint8Array {
  // One byte per sample makes 8000 bytes a second: two seconds give 16,000 bytes of sound and a
  // file of 16,044.
  const rate = 8000;
  const length = rate * seconds;
  const file = Buffer.alloc(44 + length);
  file.write('RIFF');
  // The size in a RIFF header leaves out the first 8 bytes: 44 + length - 8.
  file.writeUInt32LE(36 + length, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(16, 16);
  file.writeUInt16LE(1, 20); // not compressed
  file.writeUInt16LE(1, 22); // one channel
  file.writeUInt32LE(rate, 24);
  // Bytes per second. This equals the rate only because there is one channel with one byte per
  // sample; it must change if either does.
  file.writeUInt32LE(rate, 28);
  file.writeUInt16LE(1, 32);
  file.writeUInt16LE(8, 34);
  file.write('data', 36);
  file.writeUInt32LE(length, 40);
  for (let index = 0; index < length; index += 1) {
    const loudness = 40 * (1 - index / length);
    // Samples of 8 bits are unsigned, with silence at 128. The loudness falls evenly from 40 to
    // almost 0, so values stay between 88 and 168 and never overflow the byte.
    file[44 + index] = 128 + Math.round(loudness * Math.sin((2 * Math.PI * 330 * index) / rate));
  }
  return file;
}
