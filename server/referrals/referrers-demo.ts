/*
 * Fills the demo with two referrers; each is inserted first, because the sample entries need the
 * id which that insert answers.
 */
import { defineDemo } from '#server/platform/demo.ts';
import { addSamples, referrers } from './referrers.ts';

const PEOPLE = [
  { fullName: 'Zawadi Komba', email: 'zawadi@referrer.test' },
  { fullName: 'Hamisi Mrisho', email: 'hamisi@referrer.test' },
];

export const referrersDemo = defineDemo({
  name: 'referrers',
  fill({ context }) {
    for (const person of PEOPLE) addSamples(context, referrers.insert(context, person).referrerId);
  },
});
