import { Search } from 'lucide-react';
import { type KeyboardEvent, useEffect, useEffectEvent, useId, useState } from 'react';
import { takeFocus } from '#/ui/kit/whenDrawn.ts';
import styles from './SearchCombobox.module.css';
import { optionId, SearchResultList } from './SearchResultList.tsx';
import { useOpenPaletteItem } from './useOpenPaletteItem.ts';
import { useSearchResults } from './useSearchResults.ts';

/** What was typed before the field was here. */
export interface EarlyText {
  text: string;
  isEntered: boolean;
}

interface SearchComboboxProps {
  variant: 'dialog' | 'page';
  autoFocus?: boolean;
  early?: EarlyText;
  /** Called when an item is chosen and is about to open. */
  onOpened?: () => void;
}

/** The search field, with the results for the typed text below it. */
export function SearchCombobox({
  variant,
  autoFocus = false,
  early,
  onOpened,
}: SearchComboboxProps) {
  const listId = useId();
  const [text, setText] = useState(early?.text ?? '');
  const { groups, pending, isBehind, nothing, partial, reporters } = useSearchResults(text);
  const open = useOpenPaletteItem(onOpened);

  // Results may still arrive while the user moves through the list: keep the selected one selected.
  const options = groups.flatMap(({ id, items }) =>
    items.map((item) => ({ key: `${id} ${item.id}`, item })),
  );
  const [chosen, setChosen] = useState({ key: '', position: 0 });
  const found = options.findIndex(({ key }) => key === chosen.key);
  const active = found >= 0 ? found : Math.min(chosen.position, options.length - 1);
  const activeItem = options[active]?.item;
  const choose = (position: number) => setChosen({ key: options[position]?.key ?? '', position });

  // Enter opens what is selected. It waits only if nothing belongs to the typed text yet: places and actions do at
  // once, and the question to the assistant only if nothing is found.
  const [entered, setEntered] = useState(early?.isEntered ?? false);
  const isLocal = activeItem?.kind === 'jump' || activeItem?.kind === 'action';
  const isFound =
    isLocal || chosen.key !== '' || !(activeItem?.kind === 'ask' ? pending : isBehind);
  const openEntered = useEffectEvent(() => {
    setEntered(false);
    if (activeItem) open(activeItem);
  });
  useEffect(() => {
    if (entered && isFound) openEntered();
  }, [entered, isFound]);

  const type = (next: string) => {
    setText(next);
    setChosen({ key: '', position: 0 });
    setEntered(false);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (!activeItem || event.nativeEvent.isComposing) return;
    if (event.key === 'ArrowDown') choose((active + 1) % options.length);
    else if (event.key === 'ArrowUp') choose((active || options.length) - 1);
    else if (event.key === 'Enter') setEntered(true);
    else return;
    event.preventDefault();
  };

  return (
    <div className={styles.box} data-variant={variant}>
      <label className={styles.field}>
        <Search size={18} aria-hidden="true" />
        <input
          ref={autoFocus ? takeFocus : undefined}
          type="text"
          role="combobox"
          aria-label="Search Ostrel"
          aria-autocomplete="list"
          aria-expanded={options.length > 0}
          aria-controls={listId}
          aria-activedescendant={activeItem && optionId(listId, active)}
          placeholder="Search Ostrel or jump to…"
          autoComplete="off"
          autoCorrect="off"
          spellCheck={false}
          enterKeyHint="go"
          value={text}
          onChange={(event) => type(event.target.value)}
          onKeyDown={onKeyDown}
        />
        {variant === 'dialog' && <kbd>esc</kbd>}
      </label>
      <SearchResultList
        id={listId}
        groups={groups}
        active={active}
        notes={[
          nothing && `Nothing in your apps matches “${text.trim()}”.`,
          partial && 'Some results could not be loaded.',
        ].filter((note) => note !== false)}
        variant={variant}
        onActivate={choose}
        onOpen={open}
      />
      {reporters}
    </div>
  );
}
