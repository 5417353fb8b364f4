import styles from './UsageStats.module.css';

/** A row of tiles, each with a figure and its label. */
export function UsageStats({ figures }: { figures: readonly [label: string, value: string][] }) {
  return (
    <dl className={styles.tiles}>
      {figures.map(([label, value]) => (
        <div key={label}>
          <dt>{label}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  );
}
