/*
 * Follows one company through saving an AI key, asking, and deleting the key, to show that the key
 * alone decides whether `askModel` answers.
 */
import { expect, it } from 'vitest';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { askModel, hasLanguageModel } from './language-model.ts';

it('answers only while a key is saved, and counts each answer', async () => {
  const { api, context } = await testCompany();
  const ask = () => askModel(context, 'cement', (product) => ({ title: `Buy ${product}` }));
  await api.put('/api/ai-provider-auth/api-key', { provider: 'openrouter', apiKey: 'any' });
  expect(ask()).toEqual({ title: 'Buy cement', sandboxNote: expect.stringContaining('Sandbox') });

  await api.delete('/api/ai-provider-auth/connection');
  expect(hasLanguageModel(context)).toBe(false);
  expect(ask).toThrow('not configured');
  // Still 1 after two asks: the refusal throws before the usage record is inserted.
  expect(await api.get('/api/ai-cpa/usage')).toMatchObject({ recordCount: 1 });
});
