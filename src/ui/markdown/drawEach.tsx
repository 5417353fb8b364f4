import { Fragment, type ReactNode } from 'react';

/** Draws what a text consists of. Its parts have no name and are known by their place alone. */
export function drawEach<Part>(
  parts: readonly Part[],
  draw: (part: Part, index: number) => ReactNode,
): ReactNode[] {
  return parts.map((part, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: see above
    <Fragment key={index}>{draw(part, index)}</Fragment>
  ));
}
