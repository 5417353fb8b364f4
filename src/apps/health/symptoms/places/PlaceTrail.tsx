/*
 * Shows the chosen body part, and its area if it has one, behind a button whose action comes from
 * the caller. The caller's button props are applied last, so they can override the variant and
 * size.
 */
import { ArrowRight } from 'lucide-react';
import { Fragment } from 'react';
import { Button, type ButtonProps } from '#/ui/kit/Button.tsx';
import type { BodyPlace } from './bodyPlaces.ts';
import styles from './places.module.css';

/** The way to a place, starting with the button that leads back. */
export function PlaceTrail({ place, ...button }: ButtonProps & { place: BodyPlace }) {
  // Each step is also its React key, so the part and area names have to differ.
  const steps = place.area ? [place.partName, place.area] : [place.partName];
  return (
    <nav aria-label="Place" className={styles.trail}>
      <Button variant="link" size="sm" {...button}>
        Where is it?
      </Button>
      {steps.map((step) => (
        <Fragment key={step}>
          <ArrowRight size={14} aria-hidden="true" />
          <span>{step}</span>
        </Fragment>
      ))}
    </nav>
  );
}
