/*
 * Times the frames of a chat page in two cases: a chat of 1,000 questions with their answers, and
 * a reply that is one wide table. The long chat is filled in before signing in, then opened, typed
 * in, scrolled back and sent a question on the same page, so each step starts where the last one
 * left off. Replies come from a replaced window.fetch, cut into pieces by a timer, and the time
 * measured has to be long enough for all of them.
 */
import type { Page } from '@playwright/test';
import { createChat } from '#server/chat/chats.ts';
import { addQuestion } from '#server/chat/question.ts';
import { endedStep, startedStep } from '#server/chat/reply.ts';
import { addAnswer } from '#server/chat/runs.ts';
import type { Sample } from '#server/family.ts';
import { seededRandom } from '#server/sampling.ts';
import { framesWhile, measuredFrames } from './measure.ts';
import { signIn, test } from './test.ts';

/**
 * Both tests draw from this one generator, so a sentence depends on how many were drawn before it.
 */
const random = seededRandom('chat');
const words = 'the flat by harbour needs boxes before **May** and a `van` from Sam on Friday'.split(
  ' ',
);
const sentence = (length: number) => Array.from({ length }, () => random.pick(words)).join(' ');

/** Paragraphs and lists of fifty words each. */
const prose = (count: number) =>
  Array.from({ length: count / 50 }, (_, at) =>
    at % 3 === 2 ? Array.from({ length: 5 }, () => `- ${sentence(10)}`).join('\n') : sentence(50),
  ).join('\n\n');

/**
 * Markdown with a header row, the row of dashes that makes it a table, and the body. 40 columns
 * and 50 rows give 52 lines, each with 40 cells between 41 bars.
 */
const table = (columns: number, rows: number) => {
  const row = (cell: () => string) => `| ${Array.from({ length: columns }, cell).join(' | ')} |`;
  const body = Array.from({ length: rows }, () => row(() => sentence(1)));
  return [row(() => sentence(1)), row(() => '---'), ...body].join('\n');
};

/**
 * An answer has three ended steps and prose(300), which is six blocks: the third and the sixth are
 * lists.
 */
const writeLongChat: Sample = (services, userId) => {
  const { id } = createChat(services, userId, { id: 'long', title: 'A very long chat' });
  for (let turn = 0; turn < 1000; turn += 1) {
    addQuestion(services, userId, id, { content: sentence(20), files: [], skill: null });
    const activity = ['search_notes', 'read_note', 'read_note'].map((name) =>
      endedStep(startedStep(name, { title: sentence(3) }), { output: { text: sentence(30) } }, 400),
    );
    addAnswer(services, userId, id, { content: prose(300), activity });
  }
};

/**
 * The small server's scripts write nothing this long, so the reply is streamed from here, four words
 * every 20 ms.
 */
const answerAtLength = (page: Page, text: string) =>
  page.evaluate(
    (pieces) => {
      // The replacement lives in the current document only, so it has to be installed after the
      // last full page load.
      const real = window.fetch;
      window.fetch = async (url, init) => {
        if (init?.method !== 'POST' || !String(url).endsWith('/messages')) return real(url, init);
        const start = (stream: ReadableStreamDefaultController) => {
          const timer = setInterval(() => {
            const delta = pieces.shift();
            // shift gives undefined once the pieces are used up, which stops the timer. No piece
            // is empty, as the pattern that cuts them asks for at least one word.
            if (!delta) return clearInterval(timer);
            const event = `event: text_delta\ndata: ${JSON.stringify({ delta })}\n\n`;
            stream.enqueue(new TextEncoder().encode(event));
          }, 20);
        };
        return new Response(new ReadableStream({ start }));
      };
    },
    [...(text.match(/(\s*\S+){1,4}/g) ?? [])],
  );

test('A chat of 2,000 messages', async ({ page, server, fill }) => {
  test.setTimeout(180_000);
  fill(writeLongChat);
  await signIn(page, server);
  await page.getByRole('link', { name: 'New chat' }).first().click();
  await page.waitForTimeout(8000); // Until the other apps' screens are fetched.

  const opening = await framesWhile(page, async () => {
    await page.getByRole('link', { name: 'A very long chat' }).first().click();
    await page.locator('[data-reply-start]').first().waitFor();
    await page.waitForTimeout(1000);
  });

  // Long enough for a poll of the messages to fall into it.
  const typing = await framesWhile(page, () => page.keyboard.type(sentence(14), { delay: 100 }));

  // The wheel acts on whatever is under the pointer, so the pointer has to be moved before
  // scrolling.
  await page.mouse.move(760, 400);
  const scrolling = await framesWhile(page, async () => {
    for (let step = 0; step < 40; step += 1) {
      await page.mouse.wheel(0, -400);
      await page.waitForTimeout(50);
    }
  });

  // 4,000 words, 130 list dashes and the closing word make 1,033 pieces of up to four. At 20 ms
  // each they take about 20.7 s, just inside the 21 s measured below; a longer text needs a longer
  // wait.
  await answerAtLength(page, `${prose(4000)}\n\nFinis.`);
  const arriving = await framesWhile(page, async () => {
    await page.keyboard.press('Enter');
    // No locator yet: it would search the whole page at each chunk of the reply.
    await page.waitForTimeout(21_000);
  });
  await page.getByText('Finis.').waitFor();

  measuredFrames('opening', opening);
  measuredFrames('typing', typing);
  measuredFrames('scrolling back', scrolling);
  measuredFrames('a reply of 4,000 words', arriving);
});

test('A reply that is one wide table', async ({ page, server }) => {
  test.setTimeout(120_000);
  await signIn(page, server);
  await page.getByRole('link', { name: 'New chat' }).first().click();
  await page.waitForTimeout(8000); // Until the other apps' screens are fetched.
  await page.getByLabel('Message Ostrel').fill('Compare them all');

  // Bars count as words when the text is cut: 52 lines of 81 and the closing word make 1,054
  // pieces, about 21.1 s of the 22 s measured.
  await answerAtLength(page, `${table(40, 50)}\n\nFinis.`);
  const arriving = await framesWhile(page, async () => {
    await page.keyboard.press('Enter');
    await page.waitForTimeout(22_000);
  });
  await page.getByText('Finis.').waitFor();
  measuredFrames('40 columns, 50 rows', arriving);
});
