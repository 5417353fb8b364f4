import { Fragment, type ReactNode } from 'react';

/** Renders the parts of a text. They have no identity, so their index is the key. */
export function drawEach<Part>(
  parts: readonly Part[],
  draw: (part: Part, index: number) => ReactNode,
): ReactNode[] {
  return parts.map((part, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: see above
    <Fragment key={index}>{draw(part, index)}</Fragment>
  ));
}
