import { call, type Script, say } from '../script.ts';

/** A reply that takes as long as real research, for trying out stopping, steering and the queue. */
export const longWait: Script = {
  example: 'Take your time (a reply of two minutes, to stop, steer or queue behind)',
  fits: ({ text }) => /\btake your time\b/i.test(text),
  *reply() {
    yield call('bash', { command: 'sleep 120' }, () => ({ output: '' }), 120_000);
    yield say('Two minutes have passed. A full server would have spent them searching for you.');
  },
};
