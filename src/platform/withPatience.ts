/** Ends with the work, or at the latest after so many milliseconds: for what may hang. */
export const withPatience = (work: Promise<void>, milliseconds: number): Promise<void> =>
  Promise.race([work, new Promise<void>((resolve) => setTimeout(resolve, milliseconds))]);
