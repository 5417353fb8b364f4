/*
 * Turns the annotations of each passed test into aligned rows on the console, under one header
 * printed at the start. A test that didn't pass gets its error or status instead, and no figures.
 */
import type { Reporter, TestCase, TestError, TestResult } from '@playwright/test/reporter';
import type { Figure } from './measure.ts';

/** Prints everything that was recorded with `measured`, as one table. */
export default class TableReporter implements Reporter {
  onBegin(): void {
    console.log(row('', 'figure', 'at most', ''));
  }

  onError(error: TestError): void {
    console.error(error.stack ?? error.message);
  }

  onTestEnd(test: TestCase, result: TestResult): void {
    if (result.status !== 'passed') {
      console.error(`\n${test.title}: ${result.error?.message ?? result.status}`);
      return;
    }
    console.log(`\n${test.title}`);
    for (const { type, description = '' } of result.annotations) {
      const { value, unit, bound, remark = '' }: Figure = JSON.parse(description);
      const shown = value.toFixed(decimals[unit]);
      // Compares the rounded figure, so the mark agrees with what is printed: with a bound of 16
      // ms, 16.4 shows as 16 without a mark, and 16.6 shows as 17 with one.
      const isOver = bound !== undefined && Number(shown) > bound;
      console.log(row(type, `${shown} ${unit}`, `${bound ?? ''}${isOver ? ' !' : '  '}`, remark));
    }
  }
}

const decimals: Record<Figure['unit'], number> = { ms: 0, KB: 1, requests: 0, moved: 2 };

const row = (what: string, figure: string, bound: string, remark: string) =>
  `  ${what.padEnd(48)}${figure.padStart(12)}${bound.padStart(9)}  ${remark}`.trimEnd();
