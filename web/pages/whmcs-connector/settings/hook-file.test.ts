/*
 * Checks that quotes and backslashes in the values stay inside their PHP literals in the generated
 * hook file.
 */
import { expect, test } from 'vitest';
import { buildWhmcsHookContent } from './hook-file.ts';

test('no value ends its PHP text early', () => {
  const hookFile = buildWhmcsHookContent({
    endpoint: 'https://vexla.test/api/whmcs-connector/inbound',
    tenantId: 'duka',
    baseUrl: String.raw`https://billing.test/'.system('id').'`,
    inboundSecret: '$secret\\',
    allowedSourceUrls: ["https://a.test/'"],
    allowedIps: [],
  });
  expect(hookFile).toContain(String.raw`'sourceUrl' => 'https://billing.test/\'.system(\'id\').\'',`);
  // The single backslash must become two, or it would escape the closing quote. The dollar sign
  // needs no change.
  expect(hookFile).toContain(String.raw`'secret' => '$secret\\',`);
  expect(hookFile).toContain(String.raw`'allowedSources' => ['https://a.test/\''],`);
});
