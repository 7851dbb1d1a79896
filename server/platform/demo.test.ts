/*
 * Checks `fillDemos` against a test company with three small demos, one of which fails on the
 * first round.
 */
import { expect, it } from 'vitest';
import { type Demo, fillDemos } from './demo.ts';
import { nextCount } from './store/counters.ts';
import { testCompany } from './testing/test-company.ts';

it('runs demos after their needs and in silence, and repeats one that failed from a clean start', async () => {
  const owner = await testCompany();
  const runs: string[] = [];
  let isBroken = true;
  const demo = (name: string, more: Partial<Demo> = {}): Demo => ({
    name,
    ...more,
    fill({ context }) {
      runs.push(`${name} ${nextCount(context, 'runs')}`);
      context.outbox.send({ channel: 'sms', to: '+255754100200', text: name });
      if (name === 'sales' && isBroken) throw new Error('Out of stock');
    },
  });
  const items = demo('items');
  // Listed backwards on purpose: the stage must move `taxes` last, and the need must pull `items`
  // ahead of `sales`.
  const all = [demo('taxes', { stage: 'closing' }), demo('sales', { needs: [items] }), items];

  await expect(fillDemos(owner, all)).rejects.toThrow('Out of stock');
  isBroken = false;
  await fillDemos(owner, all);
  // The failed `sales` took count 2 and lost it on rollback, so it gets 2 again; `items` is
  // remembered and not repeated.
  expect(runs).toEqual(['items 1', 'sales 2', 'sales 2', 'taxes 3']);
  expect(owner.context.outbox.messages()).toEqual([]);
});
