import { DateInput } from '#/ui/fields/DateInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import { WriteFailure } from '#/ui/page/WriteFailure.tsx';
import { useAddTitle } from '../client.ts';
import { openingRelease, type WatchKind, watchKindLabels } from '../records.ts';
import { useOpenTitle } from '../useOpenTitle.ts';
import styles from './FindTitlePage.module.css';

/** For titles that no provider knows. On a phone, the name is prefilled with the search text. */
export function AddManually({ kind, searched }: { kind: WatchKind; searched: string }) {
  const onPhone = useDeviceClass() === 'mobile';
  const writing = useForm({ name: onPhone ? searched : '', date: '' }, { keptAs: 'new title' });
  const { name, date } = writing.draft;
  const adding = useAddTitle(writing);
  const open = useOpenTitle();

  const form = (
    <form
      className={styles.form}
      onSubmit={(event) => {
        event.preventDefault();
        const releases = date ? [openingRelease(kind === 'movie', date)] : [];
        adding.mutate({ name, kind, releases }, open);
      }}
    >
      <div className={styles.fields}>
        <TextInput
          label="Title name"
          helperText={`Category: ${watchKindLabels[kind]}. Use the category selector above to change it.`}
          required
          maxLength={500}
          value={name}
          onChange={(typed) => writing.change({ name: typed })}
        />
        <DateInput
          label="Known release date (optional)"
          value={date}
          onChange={(day) => writing.change({ date: day })}
        />
      </div>
      <WriteFailure write={adding}>Could not save this title.</WriteFailure>
      <Button
        type="submit"
        variant="ghost"
        loading={(adding.isSuccess && !writing.hasMore()) || adding}
      >
        Add title
      </Button>
    </form>
  );

  if (onPhone) return <Disclosure summary="Add manually">{form}</Disclosure>;
  return (
    <section className={styles.manually} aria-label="Add manually">
      <h2>Add manually</h2>
      {form}
    </section>
  );
}
