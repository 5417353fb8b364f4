/*
 * Draws a set of icon references in four sizes and three styles, then offers the ways to choose an
 * icon: a field on the page, a popover behind a button, and the same field inside a form dialog.
 * They all read and write one `chosen` value, which is printed as JSON so that a test can read the
 * result of any of them.
 */
import { useState } from 'react';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { IconField } from '#/ui/iconPicker/IconField.tsx';
import { IconPickerPopover } from '#/ui/iconPicker/IconPickerPopover.tsx';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { Button } from '#/ui/kit/Button.tsx';

/**
 * The position of a reference is also its colour, so `icon:folder` gets 0 and `no icon` gets 4.
 * The last two have no drawing of their own, which lets the spec use `no icon` as the model of the
 * fallback.
 */
const references = ['icon:folder', 'rainbow', 'emoji:1f525', 'icon:no-such-icon', 'no icon'];

export default function IconsPage() {
  // Null stands for nothing chosen, for the icon and the colour separately: a colour may be set
  // before an icon, or an icon without a colour.
  const [chosen, setChosen] = useState({
    icon: null as string | null,
    color: null as number | null,
  });
  const [open, setOpen] = useState(false);
  const [editing, setEditing] = useState(false);

  return (
    <main style={{ padding: 24, display: 'grid', gap: 16, justifyItems: 'start' }}>
      <h1>Icons</h1>
      {(['xs', 'sm', 'md', 'lg'] as const).map((size) => (
        <div key={size} style={{ display: 'flex', flexWrap: 'wrap', gap: 12 }}>
          {references.map((icon, index) => (
            <span key={icon} style={{ display: 'flex', gap: 4, alignItems: 'center' }}>
              <AppIcon icon={icon} size={size} color={index} label={`${icon} ${size}`} />
              <AppIcon icon={icon} size={size} color={index} variant="tile" />
              <AppIcon icon={icon} size={size} variant="tile" fallback="icon:heart" />
            </span>
          ))}
        </div>
      ))}
      <IconField {...chosen} allowRemove context="wallet" onChange={setChosen} />
      <output>{JSON.stringify(chosen)}</output>
      <IconPickerPopover
        {...chosen}
        open={open}
        onOpenChange={setOpen}
        title="Page icon"
        allowRemove
        trigger={
          <Button variant="ghost">
            <AppIcon {...chosen} variant="tile" size="md" />
            Page icon
          </Button>
        }
        onSelect={(icon, color) => {
          // The popover is controlled, so it stays open after a choice unless it is closed here. A
          // change of colour alone arrives the same way and closes it too.
          setChosen({ icon, color });
          setOpen(false);
        }}
      />
      <FormDialog
        open={editing}
        title="New account"
        submitLabel="Create account"
        onSubmit={() => setEditing(false)}
        onClose={() => setEditing(false)}
        trigger={<Button onClick={() => setEditing(true)}>Form</Button>}
      >
        <IconField {...chosen} label="Icon & color" allowRemove onChange={setChosen} />
      </FormDialog>
    </main>
  );
}
