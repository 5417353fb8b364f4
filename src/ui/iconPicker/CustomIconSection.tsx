/*
 * Lists the user's images as a section of the picker and lets them add or delete one there. Stored
 * images go through the same grid and `onChoose` as the other icons, under the reference `custom:`
 * plus their id. Images that still carry a `file` are drawn from that file as disabled cells at
 * the end of the grid. The upload form opens in place, and a finished upload is chosen at once.
 */
import { Upload, X } from 'lucide-react';
import { useRef, useState } from 'react';
import { useLocalAddress } from '#/ui/files/localAddress.ts';
import { useCustomIcons } from '#/ui/icons/useCustomIcons.ts';
import { Button } from '#/ui/kit/Button.tsx';
import styles from './CustomIconSection.module.css';
import { CustomIconUploadForm } from './CustomIconUploadForm.tsx';
import { useCustomIconDelete, useListedIcons } from './client.ts';
import grid from './IconGrid.module.css';
import { type IconChoice, IconGrid } from './IconGrid.tsx';
import picker from './IconPicker.module.css';

/** The user's own images in the icon picker: to select, add and delete. */
export function CustomIconSection(choice: IconChoice) {
  const [uploading, setUploading] = useState(false);
  const items = useListedIcons(useCustomIcons().items);
  const { mutate: deleteIcon } = useCustomIconDelete();
  const uploadButton = useRef<HTMLButtonElement>(null);
  // The button that was pressed disappears; the keyboard continues from this one.
  const focusUploadButton = () => uploadButton.current?.focus({ preventScroll: true });
  // An item with a `file` can't be chosen or deleted yet, so it gives no entry here and becomes a
  // `ComingIcon` below. The heading counts both kinds: with three items, one of them with a file,
  // it says (3) while the grid has two icons to choose.
  const icons = items.flatMap(({ id, name, file }) =>
    file ? [] : { id, ref: `custom:${id}`, label: name },
  );

  return (
    <section data-section="custom" aria-label="Custom icons">
      <div className={styles.heading}>
        <h3 className={picker.heading}>Custom{items.length > 0 && ` (${items.length})`}</h3>
        <Button
          ref={uploadButton}
          variant="ghost"
          size="sm"
          aria-label="Upload custom icon"
          aria-expanded={uploading}
          onClick={() => setUploading(!uploading)}
        >
          <Upload size={14} strokeWidth={1.75} aria-hidden="true" />
          Upload
        </Button>
      </div>
      {uploading && (
        <CustomIconUploadForm
          onCancel={() => {
            // Cancel lies within the form that is removed here, so the focus has to go elsewhere.
            setUploading(false);
            focusUploadButton();
          }}
          onUploaded={(icon) => {
            // An uploaded icon counts as a normal choice: it takes the same path as a click on a
            // cell, so it is also recorded as recent, and a dialog around the picker closes.
            setUploading(false);
            choice.onChoose(`custom:${icon.id}`);
          }}
        />
      )}
      {!uploading && !items.length && (
        <p className={picker.note}>
          Upload PNG, WebP, JPEG, or SVG icons once and reuse them anywhere.
        </p>
      )}
      <IconGrid
        {...choice}
        icons={icons}
        extra={({ id, label }) => (
          <button
            type="button"
            className={styles.delete}
            aria-label={`Delete ${label}`}
            title={`Delete ${label}`}
            onClick={() => {
              // The focus moves before the deletion starts, while the pressed button still exists.
              focusUploadButton();
              deleteIcon({ id, name: label });
            }}
          >
            <X size={12} strokeWidth={2} aria-hidden="true" />
          </button>
        )}
      >
        {items.map(({ id, name, file }) => file && <ComingIcon key={id} name={name} file={file} />)}
      </IconGrid>
    </section>
  );
}

/**
 * A disabled cell with the image's own file as its picture. It is a component of its own because
 * `useLocalAddress` is a hook and must be called once for each file, not inside the loop of the
 * section.
 */
function ComingIcon({ name, file }: { name: string; file: Blob }) {
  return (
    <button type="button" disabled className={grid.cell} aria-label={name} title={name}>
      <img src={useLocalAddress(file)} width={18} height={18} alt="" />
    </button>
  );
}
