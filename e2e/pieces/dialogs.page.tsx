/*
 * Puts one button on the page for each kind of dialog, so that a test can open it and work it like
 * a user. A single name in `open` decides which of the main dialogs is shown, so two of them can't
 * be open together, while the confirmation on top has a flag of its own. Submitting sends nothing:
 * it counts and turns pending, and stays there until the test clicks the hidden input, which turns
 * it into a failure. The popover, the confirmation that fails and the dialog kept in the address
 * live in components of their own, apart from that state.
 */
import { useState } from 'react';
import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';
import { Dialog, DialogContent, DialogTrigger } from '#/ui/dialogs/Dialog.tsx';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import modal from '#/ui/dialogs/Modal.module.css';
import { Modal } from '#/ui/dialogs/Modal.tsx';
import { Popover } from '#/ui/dialogs/Popover.tsx';
import { useAddressDialog } from '#/ui/dialogs/useAddressDialog.ts';
import { FormField } from '#/ui/fields/FormField.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';

/**
 * 'modal' and 'small' draw the same Modal and differ only in its `small` flag.
 */
type Name = 'plain' | 'form' | 'delete' | 'modal' | 'small' | 'beside';

/**
 * React calls a ref with null when the input goes away, hence the `?.`. It stands outside the
 * component so that it stays the same function: one made anew at each render would be called again
 * each time, and opening the confirmation over the modal would pull the focus back into this
 * input.
 */
const takeFocus = (box: HTMLInputElement | null) => box?.focus();

export default function DialogsPage() {
  const [open, setOpen] = useState<Name | null>(null);
  // Shared by the confirmation inside the form dialog and the one drawn beside the modal. Only one
  // of them is on the page at a time, since the second is left out while `open` is 'form'.
  const [confirming, setConfirming] = useState(false);
  const [title, setTitle] = useState('');
  // Goes from idle to pending on a submit, and to failed by the hidden input. A further submit
  // turns failed into pending again, which also takes the error away.
  const [state, setState] = useState<'idle' | 'pending' | 'failed'>('idle');
  const [submissions, setSubmissions] = useState(0);
  const close = () => setOpen(null);

  // Has no guard against a second call while pending. The dialog has to hold that back, and the
  // count on the page shows whether it did.
  const submit = () => {
    setSubmissions(submissions + 1);
    setState('pending');
  };

  // The plain dialog and the form stay mounted and get `open` as a prop, whereas Modal has no such
  // prop and is mounted only while it is shown. Its confirmation is a sibling, not a child, so the
  // two arrangements of stacked dialogs can both be tested.
  return (
    <main style={{ padding: 24, display: 'flex', gap: 12, flexWrap: 'wrap' }}>
      <h1 style={{ width: '100%' }}>Dialogs</h1>
      <Dialog open={open === 'plain'} onOpenChange={(wish) => setOpen(wish ? 'plain' : null)}>
        <DialogTrigger>
          <Button>Plain</Button>
        </DialogTrigger>
        <DialogContent title="About this list">
          <p>Only what you have not bought yet is listed here.</p>
        </DialogContent>
      </Dialog>

      <FormDialog
        open={open === 'form'}
        title="New issue"
        description="Tell what happened, and what you expected."
        submitLabel="Create issue"
        canSubmit={title !== ''}
        hint="Give it a title."
        pending={state === 'pending'}
        error={state === 'failed' ? 'Could not create the issue.' : undefined}
        onSubmit={submit}
        onClose={close}
        trigger={<Button onClick={() => setOpen('form')}>Form</Button>}
      >
        <FormField label="Title">
          <input
            className={forms.textControl}
            value={title}
            onChange={(event) => setTitle(event.target.value)}
          />
        </FormField>
        <FormField label="What happened" hint="Steps help most.">
          <textarea className={forms.textControl} rows={12} />
        </FormField>
        <FormField label="Seen on" error="Choose a day." hint="Not shown">
          <input className={forms.textControl} aria-invalid="true" />
        </FormField>
        <Button variant="ghost" onClick={() => setConfirming(true)}>
          Delete draft
        </Button>
        <FormDialog
          open={confirming}
          title="Delete this draft?"
          submitLabel="Delete draft"
          danger
          onSubmit={() => setConfirming(false)}
          onClose={() => setConfirming(false)}
        >
          What you typed is lost.
        </FormDialog>
      </FormDialog>

      <Button onClick={() => setOpen('modal')}>Modal</Button>
      <Button onClick={() => setOpen('small')}>Small modal</Button>
      {(open === 'modal' || open === 'small') && (
        <Modal title="Add a feeling" small={open === 'small'} onClose={close}>
          <form className={modal.modalForm}>
            <div className={modal.modalBody}>
              <label className={modal.modalLabel}>
                Name
                <input ref={takeFocus} className={modal.modalInput} />
              </label>
              <fieldset className={modal.modalFieldset}>
                <legend className={modal.modalLegend}>
                  When <span className={modal.modalLegendNote}>optional</span>
                </legend>
                <input className={modal.modalInput} aria-label="When" />
              </fieldset>
              <Button variant="ghost" onClick={() => setConfirming(true)}>
                Ask beside
              </Button>
            </div>
            <footer className={modal.modalFooter}>
              <span className={modal.modalFooterHint}>Ctrl+Enter saves</span>
              <Button variant="ghost" className={modal.modalFooterCancel} onClick={close}>
                Cancel
              </Button>
              <Button className={modal.modalFooterSubmit}>Save</Button>
            </footer>
          </form>
        </Modal>
      )}
      {open !== 'form' && (
        <FormDialog
          open={confirming}
          title="Drawn beside, not inside"
          submitLabel="Fine"
          onSubmit={() => setConfirming(false)}
          onClose={() => setConfirming(false)}
        />
      )}
      <Rating />
      <Packs />
      <output>{submissions} submitted</output>
      {/* The server's answer, set by the test. */}
      <input aria-label="Answer" hidden data-testid="answer" onClick={() => setState('failed')} />
    </main>
  );
}

/**
 * Confirming fails every time: it sets `failed` to true and leaves the dialog open, so the error
 * has to appear in the dialog that asked. Only onClose takes it off the page.
 */
function Rating() {
  const [open, setOpen] = useState(false);
  // Null means no dialog, false an open one without an error, true an open one with an error.
  // Delete recipe sets false, so a dialog opened again starts without the old error.
  const [failed, setFailed] = useState<boolean | null>(null);
  return (
    <>
      <Popover
        open={open}
        onOpenChange={setOpen}
        title="Your rating"
        description="From 1 to 10."
        trigger={<Button>Rate</Button>}
      >
        <Button onClick={() => setOpen(false)}>Done</Button>
      </Popover>
      <Button onClick={() => setFailed(false)}>Delete recipe</Button>
      {failed !== null && (
        <ConfirmDialog
          title="Delete Lentil soup?"
          confirmLabel="Delete"
          cancelLabel="Keep it"
          error={failed && new TypeError('Failed to fetch')}
          onConfirm={() => setFailed(true)}
          onClose={() => setFailed(null)}
        >
          This removes the recipe from your cookbook.
        </ConfirmDialog>
      )}
    </>
  );
}

/**
 * Submitting and cancelling both just close, because only the way in and out through the address
 * matters here.
 */
function Packs() {
  // Takes the place of useState: `shown` is null while the dialog is closed. The key 'pack' has to
  // be the one given to `show` below, and with the value 'new' it is what a test writes into the
  // address as pack=new.
  const { shown, show, close } = useAddressDialog(['pack']);
  return (
    <FormDialog
      open={shown !== null}
      title="Add a pack"
      submitLabel="Add"
      sheet="tall"
      onSubmit={close}
      onClose={close}
      trigger={<Button onClick={() => show('pack', 'new')}>Pack</Button>}
    >
      <FormField label="Tablets">
        <input className={forms.textControl} />
      </FormField>
    </FormDialog>
  );
}
