/*
 * Drives the note editor with real keys, pastes and toolbar buttons, and checks the Markdown it
 * saves. A test opens a note with `openNote`, some with a text of their own, and then compares the
 * saved text through `expectSaved` or the drawn one through `bodyOf`. The steps of a test build on
 * each other: the caret stays where one step left it, and the next one types there. Saved text is
 * in the editor's own notation, with escapes such as `\*`, and so may differ from what was typed.
 */
import { expect, expectAccessible, test } from '../test.ts';
import { bodyOf, goToEnd, moveCursor, openNote, press, titleOf } from './pages.ts';

test('"[[" links another page, from the list or by its name', async ({ signedIn: page }) => {
  const { idOf, expectSaved } = await openNote(page, 'Gift ideas');
  const list = page.getByRole('listbox', { name: 'Link a note' });
  await goToEnd(page);
  await page.keyboard.type('[[');
  await expect(list.getByRole('option')).toHaveCount(8);
  await page.keyboard.press('Escape');
  await expect(list).toBeHidden();
  // Escape closed the list but left `[[` in place, so further letters open it again with matches
  // for `to`.
  await page.keyboard.type('to');
  await page.keyboard.press('ArrowUp');
  await page.keyboard.press('ArrowDown');
  await expect(list.getByRole('option', { selected: true })).toContainText('Tomatoes');
  await expectAccessible(page);
  // The line end picks the selected `Tomatoes`. A typed link finds its page whatever the case, and
  // shows what stands after the bar: `[[bicycle|a bike]]` links Bicycle as `a bike`. `[[Kite]]` is
  // saved just as typed.
  await page.keyboard.type('\n, [[bicycle|a bike]] or [[Kite]]');
  const [tomatoes, bicycle] = [idOf('Tomatoes'), idOf('Bicycle')];
  await expectSaved().toBe(
    `[Tomatoes](kb://doc/${tomatoes}), [a bike](kb://doc/${bicycle}) or [[Kite]]\n`,
  );

  for (const [name, title] of [
    ['a bike', 'Bicycle'],
    ['Tomatoes', 'Tomatoes'],
  ] as const) {
    // The wait has to begin before the click, or the new tab could open unnoticed.
    const opened = page.context().waitForEvent('page');
    await bodyOf(page)
      .getByRole('link', { name })
      .click({ modifiers: ['ControlOrMeta'] });
    await expect(titleOf(await opened)).toHaveValue(title);
  }
  // The clicks with the modifier opened tabs of their own, so this page must not have moved. Enter
  // on a link, in contrast, follows it here.
  await expect(titleOf(page)).toHaveValue('Gift ideas');
  await bodyOf(page).getByRole('link', { name: 'a bike' }).press('Enter');
  await expect(titleOf(page)).toHaveValue('Bicycle');
  await page.getByLabel('Linked from').getByRole('link', { name: 'Gift ideas' }).click();
  await bodyOf(page).getByRole('link', { name: 'Tomatoes' }).click();
  await expect(titleOf(page)).toHaveValue('Tomatoes');
});

test('the toolbar formats, and a task is ticked and unticked again', async ({ signedIn: page }) => {
  const { expectSaved } = await openNote(page, 'Gift ideas');
  await page.getByText('Formatting').click();
  await page.getByLabel('Text style').selectOption('Heading 2');
  await page.keyboard.type('Mira\n~5 or ~6 ');
  await press(page, 'Bold');
  await page.keyboard.type('seeds');
  await expect(page.getByLabel('Bold')).toHaveAttribute('aria-pressed', 'true');
  await press(page, 'Bold');
  await press(page, 'Task list');
  await page.keyboard.type('\n');
  // Takes the box off the new item but leaves it in the list, hence `- [the shop]` without `[ ]`
  // in the saved text.
  await press(page, 'Task list');
  await press(page, 'Insert link');
  await page.getByLabel('Link URL').fill('https://');
  await expect(page.getByRole('button', { name: 'Apply link' })).toBeDisabled();
  await page.keyboard.type('seeds.example\nthe shop');
  // Leaves the link, so that the full stop is saved behind it and not as part of its text.
  await page.keyboard.press('ArrowRight');
  await page.keyboard.type('.\n\n');
  // Bold is switched on just before the table is inserted, yet `Who` has to be saved in its cell
  // without asterisks.
  await press(page, 'Bold');
  await press(page, 'Insert table');
  await page.keyboard.type('Who');
  await expect(bodyOf(page).getByRole('row')).toHaveCount(3);
  await expectSaved().toMatch(
    /^## Mira\n\n- \[ \] \\~5 or \\~6 \*\*seeds\*\*\n- \[the shop\]\(https:\/\/seeds.example\)\.\n\n\| Who \|/,
  );

  // The label is the drawn text, without the escapes and asterisks of the saved one.
  const box = page.getByLabel('Task: ~5 or ~6 seeds');
  await box.check();
  await expectSaved().toContain('- [x]');
  await page.keyboard.press('Control+z');
  await expect(box).not.toBeChecked();
});

test('deleting a typed letter restores the loaded text; cut and paste keeps a link', async ({
  signedIn: page,
}) => {
  // A heading underlined with `=`, a `*` bullet and `__` are valid Markdown that the editor itself
  // writes as `#`, `-` and `**`. An edit therefore rewrites the whole text, which makes it visible
  // whether the loaded one comes back.
  const loaded = 'Title\n=====\n\n* __one__ [two](kb://doc/nowhere)';
  const { expectSaved } = await openNote(page, 'Bicycle', loaded);
  const rewritten = '# Title\n\n- **one** [two](kb://doc/nowhere)!\n';
  await goToEnd(page);
  await page.keyboard.type('!');
  await expectSaved().toBe(rewritten);
  await page.keyboard.press('Backspace');
  // With the `!` gone the content is as loaded, so the old notation must return to the letter, not
  // merely the same meaning.
  await expectSaved().toBe(loaded);
  await page.keyboard.type('!');
  await page.keyboard.press('Control+a');
  await page.keyboard.press('Control+x');
  await expect(bodyOf(page)).toHaveText('');
  await page.keyboard.press('Control+v');
  await expectSaved().toBe(rewritten);
});

test('a chart shows its source by its button, by the arrow keys, and while it is invalid', async ({
  signedIn: page,
}) => {
  await openNote(page, 'Gift ideas');
  const source = bodyOf(page).locator('pre');
  const chart = bodyOf(page).getByRole('figure');
  await page.getByText('Formatting').click();
  await press(page, 'Insert chart');
  await expect(chart).toContainText('Water this week');
  // The caret enters the chart from below, which swaps the drawing for its source.
  await page.keyboard.press('ArrowUp');
  await expect(source).toBeVisible();
  await expect(chart).toBeHidden();
  await page.keyboard.type('x');
  await expect(bodyOf(page)).toContainText(
    'Cannot draw chart: Chart JSON is incomplete or invalid.',
  );
  // The `x` has broken the JSON, so the button can't bring the drawing back and the source stays
  // on view.
  await press(page, 'Show chart');
  await expect(source).toBeVisible();
  await moveCursor(page, 'Control+End');
  // Undo removes the `x` though the caret has left the chart; with valid JSON the button works
  // again.
  await page.keyboard.press('Control+z');
  await press(page, 'Show chart');
  await expect(chart).toBeVisible();
  await expect(source).toBeHidden();
  await page.getByRole('button', { name: 'Edit chart source' }).press('Enter');
  // The space ends up before the brace, which shows that the edit button puts the caret at the
  // start of the source.
  await page.keyboard.type(' ');
  await expect(source).toHaveText(/^ \{/);
});

test('text typed while the editor loads is kept, and typing continues in the editor', async ({
  signedIn: page,
}) => {
  const { expectSaved } = await openNote(page, 'Gift ideas');
  // Stays empty until the page asks for the editor's script; from then on it lets that held
  // request go. It may be called only after the reload has asked, which the wait for the saved
  // text below leaves time for.
  let arrive = () => {};
  await page.route('**/*buildEditor*.js', (route) => {
    arrive = () => route.continue();
  });
  await page.reload();
  await titleOf(page).press('Enter');
  await page.keyboard.type('- Seeds\nA ');
  await expectSaved().toBe('- Seeds\nA ');
  arrive();
  await expect(bodyOf(page)).toBeFocused();
  await page.keyboard.type('kite');
  // The text from before had `A ` without a dash. The editor makes a second item of it and goes on
  // typing right behind it, so the caret is carried over as well.
  await expectSaved().toBe('- Seeds\n- A kite\n');
});

test('keys after a done task, a rule and a last cell; pasting keeps ticks and tables', async ({
  signedIn: page,
}) => {
  const { expectSaved } = await openNote(page, 'Gift ideas');
  // Hands the editor a paste event with data of its own, so the type can be chosen and the
  // system's clipboard isn't needed.
  const paste = (type: string, text: string) =>
    bodyOf(page).evaluate(
      (body, data) => {
        const clipboardData = new DataTransfer();
        clipboardData.setData(data.type, data.text);
        body.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }));
      },
      { type, text },
    );
  await goToEnd(page);
  await paste('text/html', '<ul><li><label><input type=checkbox checked> Seeds</label></ul>');
  // Enter after the ticked item starts one that isn't ticked. Two more line ends leave the list,
  // and `---` turns into a rule, saved as `***`, with `Who` below it.
  await page.keyboard.type('\nKite\n\n---Who');
  // After the break behind `Who`, two steps left put the caret between `h` and `o`. The second
  // break thus splits the word into `Wh` and `o`, and the one at the end isn't saved.
  for (const key of ['Shift+Enter', 'ArrowLeft', 'ArrowLeft', 'Shift+Enter', 'Control+End']) {
    await moveCursor(page, key);
  }
  await page.keyboard.type('\n');
  // The cell spans two columns and holds two paragraphs; it becomes `a b` with an empty cell
  // beside it.
  await paste('text/html', '<table><tr><td colspan=2><p>a</p><p>b</p></td></tr></table>');
  await bodyOf(page).getByRole('cell').last().click();
  await moveCursor(page, 'End');
  await page.keyboard.type('c');
  // The two pasted lines stay in the cell and join into `cd e`. Tab from the last cell then adds a
  // row, whose first cell gets the `f`.
  await paste('text/plain', 'd\ne');
  await page.keyboard.press('Tab');
  await page.keyboard.type('f');
  await expectSaved().toMatch(/^- \[x\] Seeds\n- \[ \] Kite\n\n\*\*\*\n\nWh\\\no\n\n.*\| f /s);
  await expect(bodyOf(page).locator('th, td')).toHaveText(['a b', '', '', 'cd e', 'f', '']);
});

test('a table and a chart stay intact when text beside them is deleted, typed or pasted', async ({
  signedIn: page,
}) => {
  const body = '| a |\n| - |\n| b |\n\nkite\n\n```chart\n{}\n```';
  const { expectSaved } = await openNote(page, 'Gift ideas', body);
  // Presses a deleting key at an edge of the paragraph, where it meets the table or the chart, and
  // types right after. The block must survive: `one` becomes a paragraph between table and `kite`,
  // and `two` one behind the chart.
  const besideKite = async (edge: string, key: string, typed: string) => {
    await bodyOf(page).getByText('kite').click();
    await moveCursor(page, edge);
    await moveCursor(page, key);
    await page.keyboard.type(typed);
  };
  await besideKite('Home', 'Backspace', 'one');
  await besideKite('End', 'Delete', 'two');
  await page.getByText('Formatting').click();
  await press(page, 'Insert table');
  await page.keyboard.type('d');
  // With the caret in a cell, the new table has to land behind the old one and not inside it, so
  // `c` comes before `one`.
  await bodyOf(page).getByRole('cell', { name: 'b' }).click();
  await press(page, 'Insert table');
  await page.keyboard.type('c');
  await expectSaved().toMatch(
    /^\| a .*\n\| b +\|\n\n\| c .*\|\n\none\n\nkite\n\n```chart\n\{\}\n```\n\ntwo\n\n\| d .*\|\n$/s,
  );
});

test('what is typed before a new block is drawn is in it, in its order', async ({
  signedIn: page,
}) => {
  const { expectSaved } = await openNote(page, 'Gift ideas', 'one\n\nkite');
  await bodyOf(page).getByText('one').click();
  await page.getByText('Formatting').click();
  // In one go, as on a slow phone: the browser draws nothing in between.
  await page.getByRole('button', { name: 'Insert table' }).evaluate((button: HTMLElement) => {
    button.click();
    // The letters go in one by one, so that a lost or swapped one would show in `milk`.
    for (const sign of 'milk') document.execCommand('insertText', false, sign);
  });
  await expectSaved().toMatch(/^one\n\n\| milk .*\|\n\nkite/s);
});

test('signs that only look like formatting stay as they are typed and pasted', async ({
  signedIn: page,
}) => {
  const { expectSaved } = await openNote(page, 'Gift ideas', 'Es ist so weit');
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  // Goes through the real clipboard and the paste keys, unlike a made-up event. The HTML part is
  // left out when empty, so the editor sees plain text alone.
  const paste = async (text: string, html = '') => {
    const copied = { 'text/plain': text, ...(html && { 'text/html': html }) };
    await page.evaluate((data) => {
      const blobs = Object.entries(data).map(([type, part]) => [type, new Blob([part], { type })]);
      return navigator.clipboard.write([new ClipboardItem(Object.fromEntries(blobs))]);
    }, copied);
    await page.keyboard.press('Control+v');
  };
  const lines = () => bodyOf(page).locator(':scope > p');
  await goToEnd(page);
  // Seven steps, one per character, put the caret before `so weit`, so the pastes land in the
  // middle of a line.
  for (const _letter of 'so weit') await moveCursor(page, 'ArrowLeft');
  await paste('+ 5 °C ');
  // Pasted into a line, neither `+ 5` nor `24.` may start a list, and the paragraph around the
  // date must not break the line.
  await paste('24. Mai \n\n', '<p>24. Mai </p>');
  await paste('https://a.example ');
  await moveCursor(page, 'End');
  await paste(' **bald**');
  await expect(lines()).toHaveText(['Es ist + 5 °C 24. Mai https://a.example so weit bald']);
  await expect(bodyOf(page).locator('strong')).toHaveText('bald');
  await expect(bodyOf(page).locator('a')).toHaveAttribute('href', 'https://a.example');

  // Stars and tildes that are sums, births or footnotes. They are expected back unchanged.
  const sums = [
    '2*3 m, 4*5 m',
    'a ** b ** c ~~ d ~~',
    '(2+3)*4*5 €*, 6 €*',
    'Anna (*1990), Ben (*1992)',
    '12"*8" 10"*6"',
    'ab****12, cd****34',
  ];
  for (const sum of sums) await page.keyboard.type(`\n${sum}`);
  // The counterpart: these do format, even next to quotation marks or after `:(`. In the paste
  // that follows, only `*so*` does, while the stars within words stay.
  await page.keyboard.type('\n***so*** und **„so“** *ach :(*\n');
  await paste('2*3*4 Freund*innen, *so*, *auch Freund*innen');
  await expect(lines()).toHaveText([
    /Es ist/,
    ...sums,
    'so und „so“ ach :(',
    '2*3*4 Freund*innen, so, *auch Freund*innen',
  ]);

  // `1. eggs` joins the running list as item 3, but `24. Mai` leaves it as plain text with an
  // escaped dot. `4. 6. hike` starts a list at 4 whose text is `6. hike`.
  await page.keyboard.type(
    '\n1. milk\n2. bread\n1. eggs\n24. Mai\n4. 6. hike\n5. 6. rest\n\n- [ ] eggs\n- [x] 2 * 3',
  );
  await paste('- [ ] flour\n- [ ] salt');
  await page.keyboard.type('\n\n');
  // Numbers that count up make a list; `1. Mai` and `1. Juni` repeat theirs and stay two lines of
  // text.
  await paste('1. one\n2. 5. two\n\nand\n\n1. Mai\n1. Juni');
  await page.keyboard.type('\n1. dough\n');
  await page.keyboard.press('Tab');
  // Tab has moved the empty item one level down, where the dash turns it into a bullet. The three
  // line ends after `salt` lead out of both levels.
  await page.keyboard.type('- flour\n- salt\n\n\nwhere?');
  await paste('# Here\n\nat home');
  for (const line of ['**Tue:** 9', '*eggs', 'milk 2 €*']) {
    await page.keyboard.press('Shift+Enter');
    await page.keyboard.type(line);
  }
  await page.keyboard.type('\nBread');
  await page.keyboard.press('Home');
  // At the start of `Bread` the pasted list takes the line in, so its last item reads `saltBread`.
  await paste('- flour\n- salt');
  await page.keyboard.press('End');
  await page.keyboard.type('\n\nAnna ');
  // In Markdown, the line `-- ` would make a heading of what is above it. Expected are two plain
  // paragraphs, `Anna Ben` and `Tel. 5`.
  await paste('Ben\n-- \nTel. 5');
  await page.keyboard.type('\n- Mai\n');
  // Inside a bullet the two numbered lines stay text of one item. The caret then climbs from `25.
  // Ben` over `24. Anna` to `Mai`, behind which the next list is put.
  await paste('24. Anna\n25. Ben');
  await moveCursor(page, 'ArrowUp');
  await moveCursor(page, 'ArrowUp');
  await moveCursor(page, 'End');
  await paste('- Juni\n- Juli');
  await expectSaved().toContain(
    [
      '1. milk\n2. bread\n3. eggs\n\n24\\. Mai\n\n4. 6\\. hike\n5. 6\\. rest',
      '- [ ] eggs\n- [x] 2 \\* 3\n- [ ] flour\n- [ ] salt',
      '1. one\n2. 5\\. two\n\nand\n\n1\\. Mai\n1\\. Juni',
      '1. dough\n\n   - flour\n   - salt',
      'where?\n\n# Here\n\nat home\\\n**Tue:** 9\\\n\\*eggs\\\nmilk 2 €\\*\n\n- flour\n- saltBread\n\nAnna Ben\n\nTel. 5\n\n- Mai\n- Juni\n- Juli\n- 24\\. Anna\n  25\\. Ben',
    ].join('\n\n'),
  );
});

test('an editor that failed to load or start shows an error', async ({ signedIn: page }) => {
  const { writeElsewhere } = await openNote(page, 'Bicycle');
  const failure = 'The editor could not load. Your note is still saved.';
  // The first way to fail: the script never arrives. Once the route is gone, the retry must load
  // it without a reload of the page.
  await page.route('**/*buildEditor*.js', (route) => route.abort());
  await page.reload();
  await expect(page.getByRole('alert')).toContainText(failure);
  await page.unroute('**/*buildEditor*.js');
  await press(page, 'Retry editor');
  await expect(bodyOf(page)).toContainText('Frame size 56');

  // The second way: the script arrives, but quotes nested 3000 deep keep the editor from starting
  // on this text.
  await writeElsewhere(`${'>'.repeat(3000)} deep`);
  await page.reload();
  await expect(page.getByRole('alert')).toContainText(failure);
});

test('a log of thousands of lines can be read at once, and edited once the editor is requested', async ({
  signedIn: page,
}) => {
  const { writeElsewhere, expectSaved } = await openNote(page, 'Gift ideas');
  const log = Array.from({ length: 3000 }, (_, index) => `- Day ${index}: nothing to report`);
  await writeElsewhere(log.join('\n'));
  await page.reload();
  await expect(page.getByText('- Day 3: nothing to report')).toBeVisible();
  // The text is there to read before the editor is; only the button below brings that.
  await expect(bodyOf(page)).toBeHidden();
  await expectAccessible(page);

  await press(page, 'Open the editor');
  await expect(bodyOf(page)).toHaveAttribute('contenteditable', 'true');
  await goToEnd(page);
  await page.keyboard.type('\nA storm');
  await expectSaved().toMatch(/Day 2999: nothing to report\n- A storm\n$/);
});
