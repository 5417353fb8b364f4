import { useState } from 'react';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import { WriteFailure } from '#/ui/page/WriteFailure.tsx';
import { useAddTitle } from '../client.ts';
import { openingRelease, type WatchKind, watchKindLabels } from '../records.ts';
import { useOpenTitle } from '../useOpenTitle.ts';
import styles from './FindTitlePage.module.css';

/** For a title that no provider knows. A phone proposes what was searched for as its name. */
export function AddManually({ kind, searched }: { kind: WatchKind; searched: string }) {
  const onPhone = useDeviceClass() === 'mobile';
  const [typed, setTyped] = useState<string>();
  const [date, setDate] = useState('');
  const name = typed ?? (onPhone ? searched : '');
  const adding = useAddTitle(name, useOpenTitle());

  const form = (
    <form
      className={styles.form}
      onSubmit={(event) => {
        event.preventDefault();
        const releases = date ? [openingRelease(kind === 'movie', date)] : [];
        adding.mutate({ title: { name, kind, releases } });
      }}
    >
      <div className={styles.fields}>
        <TextInput
          label="Title name"
          helperText={`Category: ${watchKindLabels[kind]}. Use the category selector above to change it.`}
          required
          maxLength={500}
          value={name}
          onChange={setTyped}
        />
        <DateInput label="Known release date (optional)" value={date} onChange={setDate} />
      </div>
      <WriteFailure write={adding}>Could not save this title.</WriteFailure>
      <Button type="submit" variant="ghost" loading={adding.isPending || adding.isSuccess}>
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
