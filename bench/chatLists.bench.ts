/*
 * Times the frames of the chat lists with 3,000 chats in 40 projects, and of comparing two long
 * versions of one skill. The first test goes from doing nothing, through a chat added behind the
 * page's back, to searching and opening the largest project, all on one page, so the search has to
 * be emptied again before the project is opened. Clicks and focusing that only prepare a step are
 * kept out of the measured part, and its result is awaited after it.
 */
import { addMessage, createChat } from '#server/chat/chats.ts';
import { saveProject } from '#server/chat/projects/projects.ts';
import { Skills } from '#server/chat/skills/skills.ts';
import type { Sample } from '#server/family.ts';
import { seededRandom } from '#server/sampling.ts';
import { requestElsewhere } from '../e2e/requests.ts';
import { askForFrames } from './askForFrames.ts';
import { frameBound, framesWhile, measured, measuredFrames } from './measure.ts';
import { signIn, test } from './test.ts';

const subjects = ['Dinner for six', 'Train to Porto', 'Tax return', 'Bookshelves', 'A sore knee'];

/** Every fifth chat is open, and every third is in the first project. */
const writeYears: Sample = (services, owner) => {
  const random = seededRandom('chats');
  const look = { icon: 'icon:folder', description: '', instructions: '' };
  const projects = Array.from({ length: 40 }, (_, index) =>
    saveProject(services, owner, { ...look, name: `Project ${index}`, color: String(index % 8) }),
  );
  // Chats lie six hours apart, going back from now, so 3,000 of them cover 750 days. Indexes
  // divisible by three go to the first project, which makes exactly 1,000 there; the others draw
  // from index 1 up and can't add to it.
  for (let index = 0; index < 3000; index += 1) {
    const created_at = new Date(services.now().getTime() - index * 6 * 3_600_000).toISOString();
    const { id, title } = createChat(services, owner, {
      id: `chat-${index}`,
      title: `${random.pick(subjects)} ${index}`,
      status: index % 5 ? random.pick(['settled', 'archived'] as const) : 'done',
      project_id: projects[index % 3 ? random.between(1, 39) : 0]?.id ?? null,
      created_at,
    });
    const content = `What should I know about this: ${title}? `.repeat(4);
    addMessage(services, owner, id, { role: 'user', content, created_at });
  }
};

test('Chat’s lists with 3,000 chats', async ({ page, server, fill }) => {
  test.setTimeout(120_000);
  fill(writeYears);
  await signIn(page, server);
  const search = page.getByLabel('Search chats', { exact: true });
  const project = page.locator('a[href^="/chat/projects/"]', { hasText: /^Project 0 / });
  await project.waitFor();
  await page.waitForTimeout(4000);

  // Nothing is done here, so what is measured is the page's own regular work. It serves as the
  // comparison for the next step, where a poll brings something new.
  const polling = await framesWhile(page, () => page.waitForTimeout(6500));
  const changing = await framesWhile(page, async () => {
    await requestElsewhere(page, 'POST /ai/chat/sessions');
    await page.waitForTimeout(3500);
  });

  await search.click();
  const searching = await framesWhile(page, async () => {
    await askForFrames(page);
    // Slow enough that every key sends a request.
    await page.keyboard.type('dinner for', { delay: 400 });
    // Ten presses, one for each character of the text typed above. If that text changes, this
    // count has to change too, or the list stays filtered when the project is opened.
    for (let index = 0; index < 10; index += 1)
      await page.keyboard.press('Backspace', { delay: 150 });
    await askForFrames(page, false);
  });

  // Focused twice, half a second apart: the locator is looked up anew, so the second call also
  // holds if the link was redrawn or lost the focus meanwhile. Enter then opens it without a
  // search for the link in the measured time.
  await project.focus();
  await page.waitForTimeout(500);
  await project.focus();
  const opening = await framesWhile(page, async () => {
    await page.keyboard.press('Enter');
    await page.waitForTimeout(1000);
  });
  await page.getByLabel('Search chats in this list').waitFor();

  measuredFrames('unchanged polls', polling);
  measuredFrames('a poll with a new chat', changing);
  measuredFrames('searching the sidebar', searching);
  measuredFrames('opening a project of 1,000', opening);
});

test('Comparing two skill texts of 1,000 lines', async ({ page, server, fill }) => {
  fill((services, owner) => {
    for (const word of ['Always', 'Never']) {
      const lines = Array.from(
        { length: 1000 },
        (_, index) =>
          `- ${index % 10 ? 'Mostly' : word} keep to the rule with the number ${index}.`,
      );
      const text = { title: 'Rules', description: '', body: lines.join('\n') };
      new Skills(services, owner).save('rules', text);
    }
  });
  await signIn(page, server);
  await page.goto('/chat/skills/rules/edit');
  await page.getByRole('button', { name: 'Versions' }).click();
  await page.getByRole('link', { name: /^Compare/ }).focus();
  await page.waitForTimeout(3000);
  const frames = await framesWhile(page, async () => {
    await page.keyboard.press('Enter');
    await page.waitForTimeout(1500);
  });
  await page.locator('ins').last().waitFor();
  measured('comparing and drawing, longest frame', Math.max(...frames), 'ms', frameBound);
});
