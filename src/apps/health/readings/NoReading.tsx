import { Link } from 'react-router';
import section from '../ChartSection.module.css';

interface NoReadingProps {
  /** No other recent day has one either. */
  isFirst: boolean;
  children: string;
}

/** Says that a day has no reading; before the first one, also how they come here. */
export function NoReading({ isFirst, children }: NoReadingProps) {
  return (
    <div className={section.nothing}>
      <p className={section.line}>{children}</p>
      {isFirst && <Link to="/profile/health">Connect your watch</Link>}
    </div>
  );
}
