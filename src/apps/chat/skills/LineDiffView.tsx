/*
 * Draws a line-by-line comparison of two texts, either as plain lines or as rendered Markdown. The
 * lines from diffLines are optionally folded, cut into chunks and revealed bit by bit through a
 * growing list. Each chunk holds its own opened state, so opening one fold leaves the others
 * closed.
 */
import { memo, useMemo, useState } from 'react';
import { drawEach } from '#/ui/markdown/drawEach.tsx';
import { MarkdownView } from '#/ui/markdown/MarkdownView.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { collapseSameRuns, type DiffLine, diffLines, runsOf } from './diffLines.ts';
import styles from './LineDiffView.module.css';

interface LineDiffViewProps {
  active: string;
  compared: string;
  /** Shows only the active text, as Markdown, with the lines that are its own marked. */
  markdown?: boolean;
  collapse?: boolean;
}

export function LineDiffView({
  active,
  compared,
  markdown = false,
  collapse = true,
}: LineDiffViewProps) {
  const chunks = useMemo(() => {
    // Dropped before the folding, so that unchanged lines on both sides of a removed one become
    // neighbours and can share a run.
    const lines = diffLines(active, compared).filter(
      ({ kind }) => !markdown || kind !== 'compared',
    );
    // Folds are unpacked into their plain lines here, and only isFold remembers them. A fold of 8
    // lines becomes a chunk with isFold true and 8 lines, and its button reads "8 more of your
    // rules".
    return runsOf(collapse ? collapseSameRuns(lines) : lines, ({ kind }) => kind === 'fold').map(
      (run) => ({
        isFold: run[0].kind === 'fold',
        lines: run.flatMap((entry) => (entry.kind === 'fold' ? entry.lines : entry)),
      }),
    );
  }, [active, compared, markdown, collapse]);
  const { shown, end } = useGrowingList(chunks.length);

  return (
    <div className={markdown ? styles.markdown : styles.plain}>
      {drawEach(chunks.slice(0, shown), (chunk) => (
        <Chunk {...chunk} markdown={markdown} />
      ))}
      {end}
    </div>
  );
}

interface ChunkProps {
  lines: DiffLine[];
  isFold: boolean;
  markdown: boolean;
}

/**
 * The chunks are memoised above and spread into props, so revealing more of the list does not
 * redraw those already shown.
 */
const Chunk = memo(function Chunk({ lines, isFold, markdown }: ChunkProps) {
  const [isOpened, setOpened] = useState(false);
  // Opening is one-way: nothing sets the state back to false.
  if (isFold && !isOpened) {
    return (
      <button type="button" className={styles.fold} onClick={() => setOpened(true)}>
        {lines.length} more of your rules
      </button>
    );
  }
  if (!markdown) {
    return drawEach(lines, ({ kind, text }) => {
      const Line = lineElements[kind];
      return <Line data-kind={kind}>{text || '\u00a0'}</Line>;
    });
  }
  // Neighbouring lines of one kind are rendered as one source, so that Markdown spanning several
  // lines, such as a list, is parsed together. A run of blank lines draws nothing.
  return drawEach(
    runsOf(lines, ({ kind }) => kind),
    (run) => {
      const source = run.map(({ text }) => text).join('\n');
      return (
        source.trim() && (
          <div data-kind={run[0].kind}>
            <MarkdownView source={source} />
          </div>
        )
      );
    },
  );
});

const lineElements = { same: 'div', active: 'ins', compared: 'del' } as const;

/** Explains the two colours. */
export function DiffLegend({ active, compared }: { active: string; compared: string }) {
  return (
    <p className={styles.legend}>
      <span data-kind="active">{active}</span>
      <span data-kind="compared">{compared}</span>
    </p>
  );
}
