/** A clock for tests. It moves a millisecond with each reading, so that stamps always rise. */
export function testClock(start: string) {
  let time = Date.parse(start);
  return {
    now: () => new Date(time++),
    pass: (seconds: number) => {
      time += seconds * 1000;
    },
  };
}
