/*
 * Connects the openrouter provider through the ordinary route, with a random UUID as its key.
 */
import { randomUUID } from 'node:crypto';
import { defineDemo } from '#server/platform/demo.ts';

export const aiKeyDemo = defineDemo({
  name: 'ai-key',
  stage: 'opening',
  async fill({ api }) {
    await api.put('/api/ai-provider-auth/api-key', { provider: 'openrouter', apiKey: randomUUID() });
  },
});
