import type { Reporter, TestCase, TestError, TestResult } from '@playwright/test/reporter';

/** Prints what each measurement wrote down with `measured`. */
export default class TableReporter implements Reporter {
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
      console.log(`  ${type.padEnd(44)}${description.padStart(12)}`);
    }
  }
}
