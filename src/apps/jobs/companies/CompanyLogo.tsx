import { useEffect, useRef, useState } from 'react';
import { useLocalAddress } from '#/ui/files/localAddress.ts';
import { useCompany, useCompanyLogo } from '../client.ts';
import styles from './CompanyLogo.module.css';

interface CompanyLogoProps {
  uuid: string;
  name: string;
  size?: number;
}

/** A company's logo, fetched when it is nearly visible. Without a logo, it shows the initial. */
export function CompanyLogo({ uuid, name, size = 28 }: CompanyLogoProps) {
  const square = useRef<HTMLSpanElement>(null);
  const [isNear, setNear] = useState(false);
  const url = useLocalAddress(useCompanyLogo(uuid, isNear).data);
  const [undrawn, setUndrawn] = useState<string>();

  useEffect(() => {
    if (isNear || !square.current) return;
    const begin = () => setNear(true);
    const observer = new IntersectionObserver(
      (entries) => (entries.at(-1)?.isIntersecting ? waitForTurn(begin) : waiting.delete(begin)),
      { rootMargin: '25%' },
    );
    observer.observe(square.current);
    return () => {
      observer.disconnect();
      waiting.delete(begin);
    };
  }, [isNear]);

  return (
    <span
      ref={square}
      className={styles.logo}
      style={{ width: size, height: size }}
      aria-hidden="true"
    >
      {url && url !== undrawn ? (
        <img src={url} alt="" onError={() => setUndrawn(url)} />
      ) : (
        [...name][0]?.toUpperCase()
      )}
    </span>
  );
}

/** One logo is requested per frame: requests for a whole screen at once would delay a frame. */
const waiting = new Set<() => void>();
let frame: number | undefined;

function waitForTurn(begin: () => void): void {
  waiting.add(begin);
  if (frame === undefined) frame = requestAnimationFrame(beginNext);
}

function beginNext(): void {
  const [begin] = waiting;
  frame = begin && requestAnimationFrame(beginNext);
  if (!begin) return;
  waiting.delete(begin);
  begin();
}

/** The icon of a company that was saved by a reply. */
export function SavedCompanyIcon({ uuid, title }: { uuid: string; title: string }) {
  return <CompanyLogo uuid={uuid} name={useCompany(uuid).data?.name ?? title} size={20} />;
}
