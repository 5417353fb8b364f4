import type { MouseEvent } from 'react';
import { useNavigate } from 'react-router';
import type { Symptom } from '../../records.ts';
import { episodePath } from '../paths.ts';
import type { Flare } from './records.ts';

/** What makes a plain `<a>` lead to a flare. A thousand of the router's links take too long to draw. */
export function useFlareLink(symptom: Symptom) {
  const navigate = useNavigate();
  const onClick = (event: MouseEvent<HTMLAnchorElement>) => {
    if (event.ctrlKey || event.metaKey || event.shiftKey || event.altKey) return;
    event.preventDefault();
    navigate(event.currentTarget.pathname);
  };
  return (flare: Flare) => ({ href: episodePath(symptom, flare), onClick });
}
