/*
 * Lists the devices that record time, below a card for the device in use, and opens the dialogs
 * that add or revoke one. Two pieces of state decide which dialog is mounted: a flag for adding,
 * and the chosen device for revoking. Both dialogs sit outside the loaded list, so they do not
 * depend on what the list shows while it is read again.
 */
import { useState } from 'react';
import { Badge } from '#/ui/kit/Badge.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useDevices, useRevokeDevice } from '../client.ts';
import { deviceDateLabel } from '../formats.ts';
import type { RecorderDevice } from '../records.ts';
import { TimeConfirmDialog } from '../TimeConfirmDialog.tsx';
import { TimeLoaded } from '../TimeLoaded.tsx';
import styles from '../time.module.css';
import { AddDeviceByKeyDialog } from './AddDeviceByKeyDialog.tsx';
import { ThisDeviceCard } from './ThisDeviceCard.tsx';

export function RecordersSection() {
  const devices = useDevices();
  // The add dialog exists only while this is true. Closing it unmounts it, and with it goes the
  // state that holds a new key.
  const [adding, setAdding] = useState(false);
  // Holds the device itself instead of a flag, so the revoke dialog cannot be open without a
  // device to name and revoke. It is the object from the row at the time of the press.
  const [revoking, setRevoking] = useState<RecorderDevice>();
  // A revoked device stays in the list with a badge in place of its button, so it cannot be
  // revoked from here a second time. A kind other than 'phone' is shown as a computer, and a
  // device without `last_seen_at` reads as having no uploads yet.
  return (
    <div className={styles.stack}>
      <ThisDeviceCard />
      <SectionCard
        title="Recorders"
        label="Recorders"
        action={
          <Button variant="ghost" size="sm" onClick={() => setAdding(true)}>
            Add another device by key
          </Button>
        }
      >
        <TimeLoaded read={devices} what="devices">
          {(all) =>
            all.length === 0 ? (
              <p className={styles.muted}>
                No recorders yet. Set up a computer or phone to record app use.
              </p>
            ) : (
              <ul className={classes(styles.list, styles.ruled)} aria-label="Devices">
                {all.map((device) => (
                  <li key={device.id} className={styles.row}>
                    <span className={styles.text}>
                      {device.name}
                      <span className={styles.small}>
                        {device.kind === 'phone' ? 'Phone' : 'Computer'} · Added{' '}
                        {deviceDateLabel(device.created_at)}
                      </span>
                      <span className={styles.small}>
                        {device.last_seen_at
                          ? `Last upload ${deviceDateLabel(device.last_seen_at)}`
                          : 'No uploads yet'}
                      </span>
                    </span>
                    {device.revoked_at ? (
                      <Badge variant="muted">Revoked</Badge>
                    ) : (
                      <Button variant="ghost" size="sm" onClick={() => setRevoking(device)}>
                        Revoke
                      </Button>
                    )}
                  </li>
                ))}
              </ul>
            )
          }
        </TimeLoaded>
      </SectionCard>
      {adding && <AddDeviceByKeyDialog onClose={() => setAdding(false)} />}
      {revoking && <RevokeDialog device={revoking} onClose={() => setRevoking(undefined)} />}
    </div>
  );
}

/**
 * A component of its own because `useRevokeDevice` is a hook that needs a device id: it can run
 * only once a device has been chosen, and hooks may not be called conditionally in the section
 * above.
 */
function RevokeDialog({ device, onClose }: { device: RecorderDevice; onClose: () => void }) {
  return (
    <TimeConfirmDialog
      title={`Revoke ${device.name}`}
      confirmLabel="Revoke"
      saving={useRevokeDevice(device.id)}
      onClose={onClose}
    >
      The recorder on {device.name} can no longer upload. Time it already uploaded stays.
    </TimeConfirmDialog>
  );
}
