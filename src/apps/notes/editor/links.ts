import { Plugin } from '@milkdown/kit/prose/state';
import { noteIdInAddress } from '../records.ts';

export type OpenNote = (id: string, inNewTab: boolean) => void;

export const wantsNewTab = ({ ctrlKey, metaKey }: MouseEvent | KeyboardEvent) => ctrlKey || metaKey;

/** A click follows links to pages, to the web and to e-mail addresses, but no others. */
export function followLinks(openNote: OpenNote, openExternal: (to: string) => void) {
  return new Plugin({
    props: {
      // The editor would select the whole paragraph.
      handleClick: (_view, _position, event) =>
        wantsNewTab(event) &&
        event.target instanceof Element &&
        event.target.closest('a, [data-note]') !== null,
      handleDOMEvents: {
        click: (view, event) => {
          const link = event.target instanceof Element ? event.target.closest('a') : null;
          if (!link) return false;
          event.preventDefault();
          if (view.dom.ownerDocument.getSelection()?.isCollapsed === false) return true;
          const address = link.dataset.href ?? link.getAttribute('href') ?? '';
          const id = noteIdInAddress(address);
          if (id) openNote(id.toLowerCase(), wantsNewTab(event));
          else if (/^(https?|mailto):/i.test(address)) openExternal(address);
          return true;
        },
      },
    },
  });
}

/**
 * Text typed after a link doesn't extend it, so a link set for the text typed next would end after
 * one letter. This keeps it active until the cursor is moved.
 */
export function keepTypingLink() {
  return new Plugin({
    appendTransaction: (changes, before, state) => {
      const link = before.storedMarks?.find(({ type }) => type.name === 'link');
      if (!link || state.storedMarks || !changes.some((change) => change.docChanged)) return;
      const typed = state.selection.$from.nodeBefore;
      if (typed && link.isInSet(typed.marks)) return state.tr.addStoredMark(link);
    },
    props: {
      // At the end of a text these keys don't move the cursor, but they still end the link.
      handleKeyDown: ({ state, dispatch }, { key }) => {
        const link = state.storedMarks?.find(({ type }) => type.name === 'link');
        if (link && /^(ArrowRight|End|Escape)$/.test(key))
          dispatch(state.tr.removeStoredMark(link));
      },
    },
  });
}
