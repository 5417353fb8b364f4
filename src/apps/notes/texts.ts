/** One line of plain text from a Markdown excerpt. */
export function markdownPreviewText(markdown: string): string {
  // Headings, table rows and rules are dropped while lines are still apart. Images go before
  // links, whose pattern would turn ![a](b) into !a.
  return markdown
    .split(/\r?\n/)
    .filter((line) => !/^\s*(#{1,6}\s|\||[-=]{3,}\s*$)/.test(line))
    .join(' ')
    .replace(/!\[([^\]]*)\]\([^)]*\)/g, '$1')
    .replace(/\[([^\]]*)\]\([^)]*\)/g, '$1')
    .replace(/[*_`~]/g, '')
    .replace(/\s+/g, ' ')
    .trim();
}

const minute = 60_000;
const day = 24 * 60 * minute;

/** Counts periods of 24 hours, not calendar days. */
export function formatDaysAgo(instant: string, now = Date.now()): string {
  // Rounded down: 47 hours give 1, "Yesterday". An instant in the future gives "Today".
  const days = Math.floor((now - Date.parse(instant)) / day);
  if (days > 1) return `${days} days ago`;
  return days === 1 ? 'Yesterday' : 'Today';
}

/** "Edited 5 min ago · 120 words" */
export function editedLine(savedAt: string, now: number, body: string): string {
  const minutes = Math.floor((now - Date.parse(savedAt)) / minute);
  let when = 'just now';
  if (minutes >= 60) when = `${Math.floor(minutes / 60)} hr ago`;
  else if (minutes >= 1) when = `${minutes} min ago`;
  // Counts runs of non-space characters, so "# Plan" has 2 words; match returns null for an empty
  // body, hence the 0.
  return `Edited ${when} · ${body.match(/\S+/g)?.length ?? 0} words`;
}
