/*
 * Lets the user record a title by hand, with a name and perhaps a release date. The category comes
 * from the page around it, and each category has its own kept draft under a name made from it. On
 * a phone the form is folded away and begins with the search text; elsewhere it is open and begins
 * empty. After saving, the user is taken to the new title.
 */
import { useNavigate } from 'react-router';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { useKeptForms } from '#/ui/fields/keptForms.ts';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useAddTitle } from '../client.ts';
import {
  openingRelease,
  titlePath,
  type WatchKind,
  watchKindLabels,
  watchKinds,
} from '../records.ts';
import text from '../text.module.css';
import styles from './FindTitlePage.module.css';

/**
 * The form keeps its draft under this name, and useBegunKind finds the category by building the
 * same names again. Both have to use this function.
 */
const keptAs = (kind: WatchKind) => `new ${kind} title`;

/** The category in which a title was begun last. */
export function useBegunKind(): WatchKind | undefined {
  const begun = useKeptForms().lastOf(watchKinds.map(keptAs));
  // Undefined if none of the names matches, which leaves the choice of a category to the caller.
  return watchKinds.find((kind) => keptAs(kind) === begun);
}

interface AddManuallyProps {
  kind: WatchKind;
  searched: string;
}

/** For titles that no provider knows. On a phone, the name is prefilled with the search text. */
export function AddManually({ kind, searched }: AddManuallyProps) {
  const onPhone = useDeviceClass() === 'mobile';
  if (onPhone) {
    return (
      <Disclosure summary="Add manually">
        <TitleForm kind={kind} searched={searched} />
      </Disclosure>
    );
  }
  return (
    <section className={styles.manually} aria-label="Add manually">
      <h2 className={text.heading}>Add manually</h2>
      <TitleForm kind={kind} searched="" />
    </section>
  );
}

function TitleForm({ kind, searched }: AddManuallyProps) {
  const form = useForm({ name: searched, date: '' }, { keptAs: keptAs(kind) });
  const { name, date } = form.draft;
  // The form goes along to the save, which ties the kept draft to the title being added.
  const adding = useAddTitle(form);
  const navigate = useNavigate();

  return (
    <form
      className={styles.form}
      onSubmit={(event) => {
        // Without this, the browser would submit the form itself and load the page anew.
        event.preventDefault();
        // An empty date means none was given, and the title is then sent with an empty list of
        // releases.
        const releases = date ? [openingRelease(kind === 'movie', date)] : [];
        // Without an answer there is no id to link to, so the library is opened instead.
        adding.mutate({ name, kind, releases }, (added) =>
          navigate(added ? titlePath(added.id) : '/watch'),
        );
      }}
    >
      <div className={styles.fields}>
        <TextInput
          label="Title name"
          helperText={`Category: ${watchKindLabels[kind]}. Use the category selector above to change it.`}
          required
          maxLength={500}
          value={name}
          onChange={(typed) => form.change({ name: typed })}
        />
        <DateInput
          label="Known release date (optional)"
          value={date}
          onChange={(day) => form.change({ date: day })}
        />
      </div>
      <SaveFailure saving={adding}>Could not save this title.</SaveFailure>
      <div className={styles.actions}>
        <Button type="submit" variant="ghost" loading={adding}>
          Add title
        </Button>
        <CancelButton form={form} />
      </div>
    </form>
  );
}
