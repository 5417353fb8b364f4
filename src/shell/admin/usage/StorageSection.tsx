/*
 * Shows the storage used by the instance: a total, then one table for file buckets and one for
 * databases. All of it comes from one read, and the total is taken from the record rather than
 * added up here. Both tables are passed through `largestFirst`, which sorts a copy, so the array
 * held by the read keeps its own order.
 */
import { HardDrive } from 'lucide-react';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { AdminSectionHeader } from '../AdminSectionHeader.tsx';
import { AdminTable, type Column } from '../AdminTable.tsx';
import { useAdminStorage } from '../client.ts';
import type { StorageUsage } from '../records.ts';
import { countColumn } from './countColumn.ts';
import { formatBytes } from './figures.ts';
import styles from './usage.module.css';

/**
 * Takes no period, unlike the usage sections, because sizes describe a state rather than activity
 * over time. The rows are keyed by bucket and by database name, so those must be unique within
 * their table; the label of a bucket need not be.
 */
export function StorageSection() {
  return (
    <>
      <AdminSectionHeader
        title="Storage"
        icon={<HardDrive size={18} aria-hidden="true" />}
        caption="Files and databases across this instance."
      />
      <Loaded
        read={useAdminStorage()}
        loading="Loading storage usage…"
        failed="Unable to load storage usage."
        canRetry
      >
        {({ total_bytes, files, databases }) => (
          <>
            <div>
              <h3 className={styles.heading}>Total: {formatBytes(total_bytes)}</h3>
              <p className={styles.note}>Includes only rows with available sizes.</p>
            </div>
            <div>
              <h3 className={styles.heading}>Files</h3>
              <AdminTable
                label="File storage"
                columns={fileColumns}
                rows={largestFirst(files)}
                keyOf={({ bucket }) => bucket}
                emptyText="No file buckets found."
              />
            </div>
            <div>
              <h3 className={styles.heading}>Databases</h3>
              <AdminTable
                label="Database storage"
                columns={databaseColumns}
                rows={largestFirst(databases)}
                keyOf={({ name }) => name}
                emptyText="No service databases found."
              />
            </div>
          </>
        )}
      </Loaded>
    </>
  );
}

/** Unknown sizes come last. */
const largestFirst = <Row extends { size_bytes: number | null }>(rows: readonly Row[]) =>
  [...rows].sort((one, other) => (other.size_bytes ?? -1) - (one.size_bytes ?? -1));

/**
 * `size_bytes` is always a number for files, so unlike the database column this one needs no text
 * for a missing size.
 */
const fileColumns: Column<StorageUsage['files'][number]>[] = [
  { name: 'Label', cell: ({ label }) => label },
  { name: 'Bucket', cell: ({ bucket }) => bucket },
  { name: 'Size', cell: ({ size_bytes }) => formatBytes(size_bytes), isFigure: true },
  countColumn('Objects', (row) => row.object_count),
];

/**
 * A database's size may be null. `largestFirst` treats null as -1, so for sizes of 0, null and 500
 * the order is 500, 0, null: an unknown size comes after an empty database.
 */
const databaseColumns: Column<StorageUsage['databases'][number]>[] = [
  { name: 'Database', cell: ({ name }) => name },
  {
    name: 'Size',
    // Compares with null explicitly, so a size of 0 is still formatted as a size and not reported
    // as unavailable.
    cell: ({ size_bytes }) => (size_bytes === null ? 'unavailable' : formatBytes(size_bytes)),
    isFigure: true,
  },
];
