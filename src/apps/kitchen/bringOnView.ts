/** For what is said far from the button that was pressed; also as the `ref` of a notice that appears. */
export function bringOnView(element: Element | null | undefined): void {
  element?.scrollIntoView({ block: 'center' });
}
