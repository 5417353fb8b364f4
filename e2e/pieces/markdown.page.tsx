/*
 * Shows the Markdown view three times: with a fixed letter in full, with the same letter cut to
 * its first four blocks, and with whatever is typed into the text box. The typed text is the
 * page's only state, and each change of it renders the last view again. The hooks go to that last
 * view alone, so the letter shows what the view does without an app's help.
 */
import { useState } from 'react';
import type { InlineHooks } from '#/ui/markdown/inlineContent.tsx';
import { MarkdownView } from '#/ui/markdown/MarkdownView.tsx';

/**
 * The blank line after the closing fence lets several calls stand side by side in the letter
 * without running into each other.
 */
const chart = (spec: object) => `\`\`\`chart\n${JSON.stringify(spec)}\n\`\`\`\n\n`;

/**
 * The last chart fence is never closed and its JSON stops within a string, so it has to stay at
 * the end: text added below it would become part of that chart. The table has one row with five
 * cells under four columns, and the two headings end in "#" signs of which only the first
 * heading's are closing marks.
 */
const letter = `# Your week in short ##

You slept **7 h 20 min** a night, *a little more* than the week before, and ~~skipped~~ moved one run.
The details are in [Sleep in March](/notes/documents/5f0c1c9e-7a55-4d0a-9d0b-0c8f5f1b2a3d), the method
in [this article](https://example.org/sleep) and at https://example.org/runs. Run \`ostrel export --week 10\` for the raw numbers.

## Working with C#

- [x] Book the dentist
- [ ] Renew the passport, the old one ends in **May**
- Groceries
  - Oat milk
    - the one without sugar
  - Rye bread

After the list:

2026. A year begins a list
5. and the next follows it

> The best run is the one you enjoy.
> > Said who?
>
> - Everyone

| Day | Distance | Pace | Note |
| --- | ---: | :---: | --- |
| Monday | 5.2 km | 5:48 | Easy, along the river |
| Thursday | 8.0 km | 5:31 | Intervals | one cell more |

---

\`\`\`ts
const longestRun = runs.reduce((longest, run) => (run.distance > longest.distance ? run : longest), runs[0]);
export { longestRun };
\`\`\`

~~~
<b>not markup</b> &amp; not a reference
~~~

${chart({
  type: 'line',
  title: 'Water this week',
  unit: 'ml',
  labels: ['Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat', 'Sun'],
  series: [
    { name: 'Water', values: [1500, null, 1800, 2100, 1650, null, 1900] },
    { name: 'Coffee', values: [300, 450, 300, 600, 450, 150, 0] },
  ],
  marked: [3],
  marked_label: 'Headache',
})}${chart({
  type: 'bar',
  labels: Array.from({ length: 12 }, (_, month) => `2025-${String(month + 1).padStart(2, '0')}-01`),
  series: [
    { name: 'Saved', values: [120, 80, -60, 200, 150, 90, -140, 60, 110, 130, 170, 40] },
    { values: [100, 100, 100, 100, 100, 100, 100, 100, 100, 100, 100, null] },
  ],
})}${chart({ type: 'pie', labels: [], series: [] })}
\`\`\`chart
{ "type": "line", "labels": ["Mon", "Tu`;

/** Renders text and links like an app that knows one issue and one address. */
const hooks: InlineHooks = {
  // The group in the pattern makes split keep the separator: "Ride #OST-12 now" gives "Ride ",
  // "#OST-12" and " now", and the middle piece is swapped for the mention.
  text: (line) => line.split(/(#OST-12)/).map((piece) => (piece === '#OST-12' ? mention : piece)),
  link: (target) => (target === '/issues/OST-12' ? mention : undefined),
};
/**
 * May stand below the hooks, since they read it only when they are called, after the module has
 * run.
 */
const mention = <mark key="mention">Mend the bike</mark>;

export default function MarkdownPage() {
  const [own, setOwn] = useState('');
  return (
    <main style={{ maxWidth: 720, margin: '0 auto', padding: 16 }}>
      <h1>Markdown</h1>
      <h2>A letter</h2>
      <section aria-label="Letter">
        <MarkdownView source={letter} />
      </section>
      <h2>Its first four blocks</h2>
      <section aria-label="Preview">
        <MarkdownView source={letter} maxBlocks={4} />
      </section>
      <h2>Your own text</h2>
      <textarea
        aria-label="Your own text"
        style={{ width: '100%' }}
        rows={4}
        value={own}
        onChange={(event) => setOwn(event.target.value)}
      />
      <section aria-label="Result">
        <MarkdownView source={own} inline={hooks} />
      </section>
    </main>
  );
}
