/*
 * Shows the chat list of the sidebar and of the phone's drawer, which share `ChatHistory` and
 * differ in their frame. Typed text passes through two delays: a deferred copy filters the loaded
 * chats, and a debounced copy of that asks the server. Both end up in `shown`, which holds the
 * open chats when there is no search. Failures of the reads and of a dropped chat come together in
 * one notice with one retry.
 */
import { MessageSquare, SquarePen } from 'lucide-react';
import { useDeferredValue, useMemo, useState } from 'react';
import { Link, useMatch } from 'react-router';
import { useFailureText } from '#/api/failureView.ts';
import { useDebouncedValue } from '#/ui/fields/useDebouncedValue.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { SearchBox } from '#/ui/kit/SearchBox.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { ScreenContext, useRoom } from '#/ui/page/rooms.ts';
import { chatErrorText } from '../chatErrorText.ts';
import { useChatConversations } from '../client.ts';
import type { ChatProject } from '../projects/records.ts';
import { useListedProjects } from '../projects/useChatProjects.ts';
import { type ChatSession, isOpenChat } from '../records.ts';
import { useLastingFailure } from '../useLastingFailure.ts';
import styles from './ChatHistory.module.css';
import { ChatPlaces } from './ChatPlaces.tsx';
import { ChatsByDay } from './ChatsByDay.tsx';
import { useChatBatch, useChatSearch } from './client.ts';
import { searchResults } from './records.ts';

export function ChatsSidebarSection() {
  return (
    <section className={styles.sidebar}>
      <h2 className={styles.heading}>Chats</h2>
      {/* It looks the same next to every screen. */}
      <ScreenContext value="sidebar">
        <ChatHistory />
      </ScreenContext>
    </section>
  );
}

/** As a sheet, on a phone. */
export function DrawerChatsPanel() {
  return (
    <div className={styles.drawer}>
      <div className={styles.top}>
        <h2>
          <MessageSquare size={20} strokeWidth={1.75} aria-hidden="true" />
          Chats
        </h2>
        <Button asChild variant="ghost">
          <Link to="/chat">
            <SquarePen size={16} aria-hidden="true" />
            New chat
          </Link>
        </Button>
      </div>
      <ChatHistory size="md" />
    </div>
  );
}

/**
 * Shared constants, since a new empty array in each render would make the memo below compute again
 * and change the props of `ChatPlaces`.
 */
const noChats: ChatSession[] = [];
const noProjects: ChatProject[] = [];

/** The open chats by day, a search in all chats, and links to the other lists. */
function ChatHistory({ size = 'sm' }: { size?: 'sm' | 'md' }) {
  // Also matches the pages below a chat, and is undefined on other screens.
  const activeId = useMatch('/chat/:id/*')?.params.id;
  const [typed, setTyped] = useState('');
  // The list is updated in the background, so that typing never waits for it.
  const text = useDeferredValue(typed);
  // Spaces alone are no search, and leave the recent chats in place.
  const isSearching = text.trim() !== '';
  const list = useChatConversations();
  const listFailure = useLastingFailure(list);
  const projects = useListedProjects();
  const asked = useDebouncedValue(text, 200);
  const search = useChatSearch(asked);
  // The server's answer lags behind the text. After "be" is typed, `asked` is still "b" for 200
  // ms, and the results for "b" must not appear as those for "be".
  const found = asked === text ? search.data : undefined;
  const drop = useChatBatch();
  const dropFailure = useFailureText(drop, 'Could not move this chat.');

  const chats = list.data ?? noChats;
  // A search covers the loaded chats at once and adds what the server found when that arrives.
  // That is why "No matching chats" also waits for `found`.
  const shown = useMemo(
    () =>
      isSearching
        ? searchResults(text, found ?? [], chats, projects.data ?? [])
        : chats.filter(isOpenChat),
    [isSearching, text, found, chats, projects.data],
  );
  const heading = isSearching ? 'Search results' : 'Recent';
  // A read that ended without data counts as failed, even with no error. A search that was never
  // sent doesn't count.
  const failedReads = [projects, search].filter(
    (read) => read.isError || (read.isFetched && !read.data),
  );
  // After a failure the loading line gives way to the notice, also while the list is being read
  // again.
  const isLoading = list.isLoading && !listFailure;
  const { height, contents } = useRoom('chats');
  const retry = () => {
    // Only clears the failure of the drop. The chat isn't moved again, so the user has to repeat
    // that.
    drop.reset();
    // The list is read again in any case, the other two only if they failed.
    for (const read of [list, ...failedReads]) read.refetch();
  };

  return (
    <>
      <SearchBox label="Search chats" size={size} value={typed} onChange={setTyped} />
      <nav aria-label="Chat history" className={styles.history}>
        {isLoading && !isSearching ? (
          <LoadingLine height={height}>Loading chats…</LoadingLine>
        ) : (
          <section ref={contents} aria-label={heading}>
            <h2 className={styles.heading}>{heading}</h2>
            <ChatsByDay chats={shown} activeId={activeId} search={text} />
            {isSearching && !shown.length && found && (
              <p className={styles.none}>No matching chats.</p>
            )}
          </section>
        )}
        {(listFailure || failedReads.length > 0 || dropFailure) && (
          <ReadFailure
            isFirst={!list.data || failedReads.some((read) => !read.data)}
            action={{ label: 'Try again', run: retry }}
          >
            Could not load or update chats. {listFailure && chatErrorText(listFailure)}
          </ReadFailure>
        )}
        <ChatPlaces
          chats={list.data}
          projects={projects.data ?? noProjects}
          isLoading={isLoading || !projects.isFetched}
          onDrop={drop.mutate}
        />
      </nav>
    </>
  );
}
