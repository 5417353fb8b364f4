/*
 * Shows the chats of one place, narrowed either by a status filter or by a text search; while
 * there is a query, the filter has no effect. Typed text is trimmed and deferred, then goes to
 * useChatSearch, and the results are matched against the chats already loaded. What remains is
 * drawn by ChatsByStatus, or replaced by an empty state that says why nothing is left. The
 * selection belongs to the caller, and is cleared here whenever the filter or the search text
 * changes.
 */
import { Archive, Check, MessagesSquare, SearchX } from 'lucide-react';
import { useDeferredValue, useMemo, useState } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { SearchBox } from '#/ui/kit/SearchBox.tsx';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useChatConversations } from '../client.ts';
import { ChatActions } from '../history/ChatActions.tsx';
import { useChatSearch } from '../history/client.ts';
import type { ChatSession } from '../records.ts';
import { useLastingFailure } from '../useLastingFailure.ts';
import styles from './ChatListPage.module.css';
import { ChatsByStatus } from './ChatsByStatus.tsx';
import {
  type ChatListFilter,
  chatListFilters,
  emptyFilterTexts,
  filterLabels,
  foundAmong,
  matchesChatFilter,
} from './chatList.ts';
import type { ChatSelection } from './useChatSelection.ts';

/** One of the two is set. A project of null means Unfiled. */
export interface ChatPlace {
  projectId?: string | null;
  putAway?: 'settled' | 'archived';
}

interface FoundChatsProps extends ChatPlace {
  /** The place's chats, once they are loaded. */
  chats: ChatSession[] | undefined;
  selection: ChatSelection;
}

/** A place's chats, narrowed by its filter or by a search in their messages. */
export function FoundChats({ projectId, putAway, chats, selection }: FoundChatsProps) {
  const [typed, setTyped] = useState('');
  // Only the first render reads putAway, so another place needs a fresh mount. When putAway is set
  // no filter buttons are drawn, and the filter keeps this value.
  const [filter, setFilter] = useState<ChatListFilter>(putAway ?? 'open');
  const query = useDeferredValue(typed.trim());
  const listFailure = useLastingFailure(useChatConversations());
  // The three cases of projectId: an id searches that project, null sets unfiled instead, and
  // undefined sets neither, as in a settled or archived place.
  const search = useChatSearch(query, {
    projectId: projectId ?? undefined,
    unfiled: projectId === null,
    keepsLast: true,
  });
  // Results are cut down to the chats of this place and keep the order of the place's own list.
  const shown = useMemo(
    () =>
      query
        ? foundAmong(chats ?? [], search.data ?? [])
        : (chats ?? []).filter((chat) => matchesChatFilter(chat, filter)),
    [chats, query, search.data, filter],
  );
  // Ticked chats might no longer be visible under the new text. Unlike end, untick leaves a
  // phone's selection mode on.
  const type = (text: string) => {
    setTyped(text);
    selection.untick();
  };

  // Runs only once the chats are loaded and none are shown. Without a query, having chats means
  // that the filter hid them. With one, it stays blank until this query's own results are in, so
  // that "No chats match" doesn't flash up over the results of an earlier query.
  const empty = () => {
    if (!query) return chats?.length ? <EmptyFilter filter={filter} /> : <NoChats in={putAway} />;
    if (!search.data || search.isPlaceholderData) return null;
    return <NoMatch query={query} onClear={() => type('')} />;
  };

  return (
    <ChatActions>
      {Boolean(chats?.length || typed) && (
        <div className={styles.filters}>
          {!putAway && (
            <ChoiceButtons
              label="Filter chats"
              hideLabel
              className={query ? styles.dimmed : undefined}
              options={chatListFilters.map((value) => ({
                value,
                label: filterLabels[value],
                count: chats?.filter((chat) => matchesChatFilter(chat, value)).length,
              }))}
              value={query ? null : filter}
              onChange={(chosen) => {
                // The text has to go, because a query would override the filter just chosen.
                setTyped('');
                setFilter(chosen);
                selection.end();
              }}
            />
          )}
          <SearchBox
            label="Search chats in this list"
            placeholder="Search chats"
            size="sm"
            value={typed}
            onChange={type}
            onKeyDown={({ key }) => key === 'Escape' && type('')}
          />
        </div>
      )}
      {(listFailure || search.isError) && (
        <ReadFailure isFirst={!chats}>Could not load chats.</ReadFailure>
      )}
      {shown.length ? (
        <ChatsByStatus chats={shown} query={query} filter={filter} selection={selection} />
      ) : (
        chats && empty()
      )}
    </ChatActions>
  );
}

function NoMatch({ query, onClear }: { query: string; onClear: () => void }) {
  return (
    <EmptyState
      icon={SearchX}
      title={`No chats match “${query}”`}
      action={
        <Button variant="ghost" onClick={onClear}>
          Clear search
        </Button>
      }
    >
      Search checks chat titles and messages.
    </EmptyState>
  );
}

function EmptyFilter({ filter }: { filter: ChatListFilter }) {
  const icon = filter === 'archived' ? Archive : Check;
  return <EmptyState icon={icon} title={emptyFilterTexts[filter]} />;
}

/**
 * The prop is renamed because "in" is a reserved word and can't be a variable.
 */
function NoChats({ in: putAway }: { in: ChatPlace['putAway'] }) {
  if (putAway === 'settled') return <EmptyState icon={Check} title="No settled chats" />;
  if (putAway === 'archived') return <EmptyState icon={Archive} title="No archived chats" />;
  return (
    <EmptyState icon={MessagesSquare} title="No chats yet">
      Type above to start the first chat here. You can also move a chat here from its menu.
    </EmptyState>
  );
}
