/*
 * Collects a file, a name and, for SVG, the wish to tint, and uploads them as one custom icon.
 * Choosing a file may fill in the name; saving checks and trims the values again and hands them to
 * the upload. The callback of the upload then closes the form through `onUploaded` or `onCancel`,
 * while a failure is shown in the form, and any change to a field resets it.
 */
import { type FormEvent, useState } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import type { CustomIcon } from '#/api/iamRecords.ts';
import { useIsBusy } from '#/api/waiting.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import styles from './CustomIconUploadForm.module.css';
import { useCustomIconUpload } from './client.ts';

export interface CustomIconUploadFormProps {
  onUploaded: (icon: CustomIcon) => void;
  onCancel: () => void;
}

export function CustomIconUploadForm({ onUploaded, onCancel }: CustomIconUploadFormProps) {
  const [file, setFile] = useState<File>();
  const [name, setName] = useState('');
  const [tint, setTint] = useState(false);
  const upload = useCustomIconUpload();
  const isUploading = useIsBusy(upload);
  const failure = useFailureText(upload, 'Could not upload this icon.');
  // Either sign is enough, since a browser may leave the type empty for a file it doesn't know.
  // "logo.SVG" without a type still counts, as the pattern ignores case.
  const isSvg = file?.type === 'image/svg+xml' || /\.svg$/i.test(file?.name ?? '');

  const choose = (chosen: File | undefined) => {
    setFile(chosen);
    // Only a blank name is filled in, so a typed name survives the choice of another file. The
    // name derived from an earlier file stays too.
    if (chosen && !name.trim()) setName(customIconNameFromFile(chosen.name));
  };
  const save = (event: FormEvent) => {
    event.preventDefault();
    // React events bubble through portals: the form around the dialog would be submitted too.
    event.stopPropagation();
    // The disabled button states the same conditions; this check holds for however the form is
    // submitted.
    if (!file || !name.trim() || isUploading) return;
    // `tint` keeps its value when the checkbox disappears. Whoever ticks it for an SVG and then
    // takes a PNG gets `tintable: false`.
    const icon = { file, name: name.trim(), tintable: isSvg && tint };
    // Without an added icon there is nothing to choose, so the form only closes, as after Cancel.
    upload.mutate(icon, (added) => (added ? onUploaded(added) : onCancel()));
  };

  const cancel = () => {
    // Clears the state of the upload first, so that its failure doesn't outlast the form.
    upload.reset();
    onCancel();
  };

  return (
    <section aria-label="Upload custom icon">
      {/* What was changed is another icon: the one that was refused is told no more. */}
      <form className={styles.form} noValidate onChange={upload.reset} onSubmit={save}>
        <input
          type="file"
          className={styles.file}
          accept="image/png,image/webp,image/jpeg,image/svg+xml,.svg,.png,.webp,.jpg,.jpeg"
          aria-label="Choose icon file"
          onChange={(event) => choose(event.target.files?.[0])}
        />
        <input
          className={forms.textControl}
          aria-label="Custom icon name"
          placeholder="Icon name (e.g. Ostrel)"
          maxLength={60}
          value={name}
          onChange={(event) => setName(event.target.value)}
        />
        {isSvg && (
          <Checkbox label="Tint with color (monochrome SVG)" checked={tint} onChange={setTint} />
        )}
        {failure && <Notice tone="error">{failure}</Notice>}
        <div className={forms.formActions}>
          <Button variant="ghost" size="sm" onClick={cancel}>
            Cancel
          </Button>
          <Button type="submit" size="sm" disabled={!file || !name.trim() || isUploading}>
            {isUploading ? 'Uploading…' : 'Save icon'}
          </Button>
        </div>
      </form>
    </section>
  );
}

/** "my_cat-icon.png" gives "my cat icon". */
export function customIconNameFromFile(fileName: string): string {
  // Only the last extension goes: "logo.min.svg" gives "logo.min". A name such as ".png" leaves
  // nothing, and the user has to type one before saving. The cut to 60 repeats the field's
  // `maxLength`, which limits typing but not a value set by code.
  return fileName
    .replace(/\.[^.]*$/, '')
    .replace(/[_-]+/g, ' ')
    .trim()
    .slice(0, 60);
}
