/*
 * Draws the time from login until now with the install marked on it, once as a bar and once as a
 * list of terms for narrow layouts. The three instants are turned into a length and a percentage,
 * and that one position places both the label and the mark.
 */
import { formatClockTime } from '#/ui/dates/dates.ts';
import { plural } from '#/ui/kit/plural.ts';
import styles from '../time.module.css';
import { checkDayLabel, checkMomentLabel } from './checkWords.ts';
import recording from './recording.module.css';

/** Shows that the extension was installed during the current login. */
export function LoginTimeline({
  login,
  install,
  now,
}: Record<'login' | 'install' | 'now', string>) {
  // At least 1 ms, so that the division below never divides by zero.
  const length = Math.max(1, Date.parse(now) - Date.parse(login));
  // Held between 40% and 70%, so the mark is not to scale near the ends. With a login at 08:00, an
  // install at 08:30 and now 18:00, the true 5% becomes 40%.
  const left = `${Math.min(70, Math.max(40, (100 * (Date.parse(install) - Date.parse(login))) / length))}%`;
  const when = (at: string) => (
    <span className={styles.small}>
      {checkDayLabel(at, now)}, {formatClockTime(at)}
    </span>
  );
  return (
    <div className={recording.timeline}>
      <div className={recording.wide}>
        <div className={styles.text}>You logged in{when(login)}</div>
        <div className={recording.installed} style={{ left }}>
          Extension installed{when(install)}
        </div>
        <div className={recording.login}>
          <span style={{ left }} />
        </div>
        <div className={recording.ends}>
          <span>One login, {plural(Math.floor(length / 86_400_000), 'day')} long</span>
          <span>Now · nothing recorded since the install</span>
        </div>
      </div>
      <div className={recording.narrow}>
        <dl className={recording.details}>
          <dt>You logged in</dt>
          <dd>{checkMomentLabel(login, now)}</dd>
          <dt>Extension installed</dt>
          <dd>{checkMomentLabel(install, now)}</dd>
          <dt>Still the same login</dt>
          <dd>GNOME hasn’t loaded the extension</dd>
        </dl>
      </div>
    </div>
  );
}
