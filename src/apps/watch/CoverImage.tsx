import { Film } from 'lucide-react';
import { apiUrl } from '#/api/serverBase.ts';
import { Picture } from '#/ui/kit/Picture.tsx';
import type { WatchTitle } from './records.ts';

export function CoverImage({
  title,
  className,
}: {
  title: WatchTitle;
  className?: string | undefined;
}) {
  const address = title.cover_url;
  return (
    <Picture
      // Covers stored by the server itself are given as a path.
      src={address?.startsWith('/api/') ? apiUrl(address) : address}
      alt=""
      className={className}
      fallback={<Film size={32} strokeWidth={1.25} />}
    />
  );
}
