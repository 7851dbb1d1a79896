import { expect, test } from 'vitest';
import { changesOf, settingsValues } from './settings-values.ts';

test("a rate that was changed leaves a colleague's newer rates as they are", () => {
  const opened = settingsValues({ stageValuationRates: { cherry: 900, parchment: 4000, clean: 9000 } });
  const edited = { ...opened, stageValuationRates: { parchment: 4500, clean: 9000 } };
  const stored = { stageValuationRates: { cherry: 900, parchment: 4000, clean: 9500, roasted: 15_000 } };
  expect(changesOf(opened, edited, stored)).toEqual({
    stageValuationRates: { parchment: 4500, clean: 9500, roasted: 15_000 },
  });
});
