import { useEffect, useRef, useState } from 'react';
import { useLocalAddress } from '#/ui/files/localAddress.ts';
import { useCompany, useCompanyLogo } from '../client.ts';
import styles from './CompanyLogo.module.css';

interface CompanyLogoProps {
  uuid: string;
  name: string;
  size?: number;
}

/** A company's logo, fetched when it comes near the view; without one, its initial. */
export function CompanyLogo({ uuid, name, size = 28 }: CompanyLogoProps) {
  const square = useRef<HTMLSpanElement>(null);
  const [isNear, setNear] = useState(false);
  const url = useLocalAddress(useCompanyLogo(uuid, isNear).data);
  const [undrawn, setUndrawn] = useState<string>();

  useEffect(() => {
    if (isNear || !square.current) return;
    const observer = new IntersectionObserver(
      (entries) => setNear(entries.some((entry) => entry.isIntersecting)),
      { rootMargin: '25%' },
    );
    observer.observe(square.current);
    return () => observer.disconnect();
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

/** Beside a company that a reply has saved. */
export function SavedCompanyIcon({ uuid, title }: { uuid: string; title: string }) {
  return <CompanyLogo uuid={uuid} name={useCompany(uuid).data?.name ?? title} size={20} />;
}
