/*
 * Lets an admin save or remove the company's key for an AI provider, and lets any member see which
 * provider is connected. A new key is sealed before it is merged into the stored connection.
 * Replies pass through withoutKey, so not even the sealed form leaves the server here.
 */
import * as v from 'valibot';
import { AI_PROVIDERS, type AiConnection } from '#contract/ai/provider-connection.ts';
import { inBoth } from '#contract/both-languages.ts';
import { requiredText } from '#contract/field-shapes.ts';
import { aiConnection } from '#server/outside/language-model.ts';
import { refuseAsNotConfigured } from '#server/outside/not-configured.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';

/**
 * The choices are the keys of AI_PROVIDERS, so a provider added there is accepted here as well.
 */
const keyBody = v.object({
  provider: v.picklist(Object.keys(AI_PROVIDERS)),
  apiKey: requiredText(inBoth(['Please enter an API key.', 'Tafadhali weka ufunguo wa API.'])),
});

/**
 * Names the fields to keep, so one added to the connection later stays out of replies until it is
 * listed here.
 */
const withoutKey = ({ credentialMode, provider }: AiConnection): AiConnection => ({ credentialMode, provider });

export const aiProviderArea = defineArea({
  modules: 'any-member',
  routes: [
    serve('GET /ai-provider-auth/connection', (context) => withoutKey(aiConnection.read(context))),
    serve('POST /ai-provider-auth/account/start', { admin: true }, () =>
      refuseAsNotConfigured('Signing in to an AI provider'),
    ),
    serve('PUT /ai-provider-auth/api-key', { admin: true, body: keyBody }, (context) => {
      const { provider, apiKey } = context.body;
      return withoutKey(
        aiConnection.merge(context, { credentialMode: 'byok', provider, sealedKey: context.secrets.seal(apiKey) }),
      );
    }),
    serve('DELETE /ai-provider-auth/connection', { admin: true }, (context) =>
      withoutKey(aiConnection.merge(context, { credentialMode: undefined, provider: undefined, sealedKey: undefined })),
    ),
  ],
});
