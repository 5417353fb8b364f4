/*
 * Loads one library entry by the id in the address and shows its whole page. TitleView turns the
 * loaded entry into `saves`, whose own `entry` includes pending changes, and passes that to the
 * header, the card and the tabs, so that they agree while a save is running. The episode actions
 * are created here too, because the card and the episodes tab share them. Deleting starts in the
 * header's menu, opens the dialog kept here, and ends by leaving the page.
 */
import { useState } from 'react';
import { useNavigate, useParams } from 'react-router';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Tabs } from '#/ui/kit/Tabs.tsx';
import { couldNotLoad } from '#/ui/page/couldNotLoad.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useDeleteWatchEntry, useEntry } from '../client.ts';
import { EpisodesTab } from '../episodes/EpisodesTab.tsx';
import { useEpisodeActions } from '../episodes/useEpisodeActions.ts';
import { listEntryEpisodes, type WatchEntry, watchedEpisodeChange } from '../records.ts';
import { useTitleSaves } from '../useTitleSaves.ts';
import { HistoryTab } from './HistoryTab.tsx';
import { ReviewTab } from './ReviewTab.tsx';
import { TitleHeader } from './TitleHeader.tsx';
import styles from './WatchTitlePage.module.css';
import { WhatNextCard } from './WhatNextCard.tsx';

export function WatchTitlePage() {
  // The parameter's type allows undefined, so an empty string stands in and `useEntry` gets a
  // string either way.
  const { entryId = '' } = useParams();
  const read = useEntry(entryId);
  return (
    <Loaded read={read} loading="Loading title…" failed={couldNotLoad('this title', read)}>
      {(entry) => <TitleView key={entry.id} read={entry} />}
    </Loaded>
  );
}

/**
 * Rendered with the entry's id as key, so going to another title starts it afresh: the tab and the
 * open dialog don't carry over.
 */
function TitleView({ read }: { read: WatchEntry }) {
  const saves = useTitleSaves(read);
  // Use this one below and not `read`, which lacks the changes that are still being sent.
  const { entry } = saves;
  const actions = useEpisodeActions(entry, saves);
  const isFilm = entry.title.kind === 'movie';
  // Must name a tab that exists in `tabs`, and a film has no episodes tab. The kind matters only
  // on the first render, after which the user's choice stands.
  const [tab, setTab] = useState(isFilm ? 'review' : 'episodes');
  const [isDeleting, setDeleting] = useState(false);

  // The label sets marked episodes against listed ones, such as "Episodes 12/24". The object is
  // built for films as well but is left out of their tabs.
  const episodesTab = {
    value: 'episodes',
    label: `Episodes ${entry.episodes.length}/${listEntryEpisodes(entry).length}`,
    panel: <EpisodesTab entry={entry} saves={saves} actions={actions} />,
  };
  const tabs = [
    ...(isFilm ? [] : [episodesTab]),
    { value: 'review', label: 'Review', panel: <ReviewTab entry={entry} /> },
    {
      value: 'history',
      label: entry.history.length > 0 ? `History ${entry.history.length}` : 'History',
      panel: <HistoryTab entry={entry} />,
    },
  ];

  return (
    <div className={styles.page} aria-busy={saves.pending}>
      <TitleHeader entry={entry} saves={saves} onDelete={() => setDeleting(true)} />
      {saves.error && <Notice tone="error">{saves.error}</Notice>}
      {/* The card below can mark episodes too, while the tab that shows their failures is hidden. */}
      {tab !== 'episodes' && saves.episodeError && (
        <Notice tone="error">{saves.episodeError}</Notice>
      )}
      <WhatNextCard
        entry={entry}
        saves={saves}
        marked={actions.marked}
        onMark={(episode) => actions.toggle(episode, watchedEpisodeChange(episode), true)}
        onUndo={actions.undo}
      />
      <Tabs label="Title details" tabs={tabs} value={tab} onChange={setTab} />
      <DeleteTitleDialog entry={entry} open={isDeleting} onClose={() => setDeleting(false)} />
    </div>
  );
}

function DeleteTitleDialog({
  entry,
  open,
  onClose,
}: {
  entry: WatchEntry;
  open: boolean;
  onClose: () => void;
}) {
  // Replaces the current address when the deletion calls back, so that Back doesn't lead to the
  // page of a title that is gone.
  const navigate = useNavigate();
  // The dialog counts as pending after success too, which covers the moment until the navigation
  // removes it and keeps the button from being pressed twice.
  const deletion = useDeleteWatchEntry(entry);
  return (
    <FormDialog
      open={open}
      danger
      sheet
      title="Delete title"
      description={`Delete “${entry.title.name}”, its review, and all viewing history?`}
      submitLabel="Delete title"
      saving={deletion}
      failed="Could not delete title."
      pending={deletion.isPending || deletion.isSuccess}
      onSubmit={() => deletion.mutate(undefined, () => navigate('/watch', { replace: true }))}
      onClose={onClose}
    />
  );
}
