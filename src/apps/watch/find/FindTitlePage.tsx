/*
 * Searches the metadata providers for a title and lets the user import a match or add the title by
 * hand. The text and the choice of category, source and format change as the user types, but a
 * read starts only when they are submitted as a search. The query hook follows that submitted
 * value, and its state decides between the loading line, the failure and the matches. The manual
 * form below shares the category and the text.
 */
import { type FormEvent, useState } from 'react';
import { errorText } from '#/api/ApiError.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { takeFreeFocus } from '#/ui/kit/whenDrawn.ts';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import { OutsideLink } from '#/ui/page/OutsideLink.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { AddToWatchlist } from '../AddToWatchlist.tsx';
import { useImportTitle, useProviderSearch, useProviders } from '../client.ts';
import { type ProviderSearch, type WatchTitle, watchKindLabels, watchKinds } from '../records.ts';
import { TitleResultCard } from '../TitleResultCard.tsx';
import text from '../text.module.css';
import { AddManually, useBegunKind } from './AddManually.tsx';
import styles from './FindTitlePage.module.css';
import { choiceForKind, formatsFor, providersFor, searchOf } from './providers.ts';

const categories = watchKinds.map((value) => ({ value, label: watchKindLabels[value] }));

export function FindTitlePage() {
  const onPhone = useDeviceClass() === 'mobile';
  // False also while the providers are still being read or if that failed, so the source options
  // then are those without TMDB.
  const hasTmdb = useProviders().data?.tmdb.configured === true;
  const [query, setQuery] = useState('');
  // Starts with the category of a title begun by hand, so that its kept draft is in view again, or
  // else with 'tv'. As a first value it doesn't follow later changes of the drafts.
  const [choice, setChoice] = useState(choiceForKind[useBegunKind() ?? 'tv']);
  // Kept apart from the text being typed, so that typing alone sends nothing. Undefined until the
  // first submit, which keeps the query disabled.
  const [submitted, setSubmitted] = useState<ProviderSearch>();
  const search = useProviderSearch(submitted);
  const formats = formatsFor(choice);

  const submit = (event: FormEvent) => {
    event.preventDefault();
    // Compared below by content and not by identity, so that an equal search counts as the same
    // one even if it is a new object.
    const next = searchOf(query, choice);
    // The same search has the same query key, so a failed one must be refetched explicitly.
    if (search.isError && JSON.stringify(next) === JSON.stringify(submitted)) void search.refetch();
    setSubmitted(next);
  };

  // Built once for two places: among the main fields, or behind "Advanced search" on a phone.
  // Choosing another source also resets the format, since the old one may not exist there; a new
  // category replaces the whole choice.
  const sourceFields = (
    <>
      <Select
        label="Metadata source"
        options={providersFor(choice.kind, hasTmdb)}
        value={choice.provider}
        onChange={(provider) =>
          setChoice({ ...choice, provider, format: provider === 'tmdb' ? 'tv' : '' })
        }
      />
      {formats.length > 0 && (
        <Select
          label="Format"
          options={formats}
          value={choice.format}
          onChange={(format) => setChoice({ ...choice, format })}
        />
      )}
    </>
  );

  // The manual form gets the text as it stands in the field, not as it was submitted, so it can be
  // used without any search.
  return (
    <>
      <PageHeader
        title="Find a title"
        summary={
          !onPhone && 'Choose a match to fetch its cover, details, genres, and release dates.'
        }
      />
      <form className={styles.form} aria-label="Find a title" onSubmit={submit}>
        <div className={styles.fields}>
          <TextInput
            ref={takeFreeFocus}
            label="Title"
            required
            maxLength={255}
            value={query}
            onChange={setQuery}
          />
          <Select
            label="Category"
            options={categories}
            value={choice.kind}
            onChange={(kind) => setChoice(choiceForKind[kind])}
          />
          {!onPhone && sourceFields}
        </div>
        <Button type="submit" loading={search.isFetching}>
          {onPhone ? 'Search' : 'Search metadata'}
        </Button>
        {onPhone && (
          <Disclosure summary="Advanced search">
            <div className={styles.fields}>{sourceFields}</div>
          </Disclosure>
        )}
      </form>
      {search.isLoading && <LoadingLine>Searching…</LoadingLine>}
      {search.isError && (
        <ReadFailure isFirst={!search.data}>
          {errorText(search.error, 'Could not search metadata.')}
        </ReadFailure>
      )}
      {search.data && <Matches titles={search.data} />}
      <AddManually kind={choice.kind} searched={query} />
    </>
  );
}

function Matches({ titles }: { titles: WatchTitle[] }) {
  // One save shared by the cards, so a failed import is told once, below the matches. The hook has
  // to stay above the return for an empty list, because React needs the same hooks at each render.
  const adding = useImportTitle();
  if (titles.length === 0) {
    return (
      <p role="status" className={text.quiet}>
        No matches. Try another title or add it manually.
      </p>
    );
  }
  return (
    <>
      <div className={styles.matches}>
        {titles.map((title) => {
          const { source, synopsis, source_url } = title;
          // An external id may occur again with another provider or media type, so the key joins
          // all three. A title without a source goes by its name.
          const key = source
            ? `${source.provider}:${source.media_type}:${source.external_id}`
            : title.name;
          // A synopsis of 160 characters is shown whole; one of 161 is cut to its first 160 and
          // gets an ellipsis.
          return (
            <TitleResultCard key={key} title={title}>
              {synopsis && <p>{synopsis.length > 160 ? `${synopsis.slice(0, 160)}…` : synopsis}</p>}
              {source_url && <OutsideLink href={source_url}>View source</OutsideLink>}
              <AddToWatchlist title={title} adding={adding} />
            </TitleResultCard>
          );
        })}
      </div>
      <SaveFailure saving={adding} stays>
        Could not import this title.
      </SaveFailure>
    </>
  );
}
