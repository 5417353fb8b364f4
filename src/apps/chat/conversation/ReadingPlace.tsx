import { Component, type ReactNode, type RefObject } from 'react';

interface ReadingPlaceProps {
  view: RefObject<HTMLElement | null>;
  /** Whether the reader is somewhere of their own, and the log isn't scrolled as it changes. */
  hasPlace: () => boolean;
  /** What scrolls in the view. */
  children: ReactNode;
}

/**
 * Keeps what is being read where it is while other entries of the log change. Not every browser does,
 * and only a class can measure the page right before React changes it.
 */
export class ReadingPlace extends Component<ReadingPlaceProps> {
  override getSnapshotBeforeUpdate() {
    const view = this.props.view.current;
    return view && this.props.hasPlace() ? placeIn(view) : null;
  }

  override componentDidUpdate(_props: ReadingPlaceProps, _state: unknown, before: Place | null) {
    const view = this.props.view.current;
    const moved = view && before ? movedSince(before, view) : 0;
    if (view && Math.abs(moved) >= 1) view.scrollTop += moved;
  }

  override render() {
    return this.props.children;
  }
}

type Place = ReturnType<typeof placeIn>;

const topOf = (element: Element | undefined) => element?.getBoundingClientRect().top ?? 0;
const textsIn = (view: HTMLElement) => [...view.querySelectorAll('[data-reply-text]')];

function placeIn(view: HTMLElement) {
  const { top, bottom } = view.getBoundingClientRect();
  const entries = [...(view.querySelector('[role=log]')?.children ?? [])];
  const entry = entries.findLast((one) => topOf(one) <= top) ?? entries[0];
  const texts = textsIn(view);
  const textTop = topOf(texts.at(-1));
  return { entry, entryTop: topOf(entry), texts, textTop, showsText: textTop < bottom };
}

function movedSince({ entry, entryTop, texts, textTop, showsText }: Place, view: HTMLElement) {
  // A finished reply is another element than the live one, with its work folded above its text.
  const text = textsIn(view).at(-1);
  const isFinished = text && !texts.includes(text) && texts.at(-1)?.isConnected === false;
  if (isFinished && showsText) return topOf(text) - textTop;
  return entry?.isConnected ? topOf(entry) - entryTop : 0;
}
