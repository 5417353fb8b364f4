import { Link } from 'react-router';
import section from '../ChartSection.module.css';

interface NoReadingProps {
  /** There is none on any other recent day either. */
  isFirst: boolean;
  children: string;
}

/** Shown for a day without a reading; before the first one, it also links to connecting a watch. */
export function NoReading({ isFirst, children }: NoReadingProps) {
  return (
    <div className={section.nothing}>
      <p className={section.line}>{children}</p>
      {isFirst && <Link to="/profile/health">Connect your watch</Link>}
    </div>
  );
}
