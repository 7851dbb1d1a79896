import * as v from 'valibot';
import { requiredText } from '#contract/field-shapes.ts';
import { type SocialConnection } from '#contract/social-media/whatsapp.ts';
import { refuseAsNotConfigured } from '#server/outside/not-configured.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { route } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { connections } from './connections.ts';
import { sandboxTemplates } from './sandbox-templates.ts';

const metaId = (name: string) => v.pipe(v.string(), v.trim(), v.digits(`The ${name} must hold only digits.`));
const connectBody = v.object({
  phoneNumberId: metaId('Phone Number ID'),
  wabaId: v.union([v.literal(''), metaId('WABA ID')]),
  accessToken: requiredText('The access token is required.'),
});

function withoutSecret({ connectionId, provider, status, updatedAt, phoneNumberId }: SocialConnection) {
  return { connectionId, provider, status, updatedAt, phoneNumberId };
}

const disable = (context: TenantContext, connectionId: string) =>
  connections.update(context, connectionId, { status: 'disabled', sealedSecret: undefined });

export const socialConnectionsArea = defineArea({
  prefix: '/api/social-media',
  modules: 'any-member',
  routes: [
    route('GET /connections', (context) => ({ connections: connections.list(context).map(withoutSecret) })),

    route('POST /connections/:connectionId/disable', { admin: true }, (context) => ({
      connection: withoutSecret(disable(context, context.params.connectionId)),
    })),

    // Messages go to the outbox here, so the number is taken on trust and Meta is never asked.
    route('POST /whatsapp/connect-manual', { admin: true, body: connectBody }, (context) => {
      const { phoneNumberId, ...secret } = context.body;
      const connected = { provider: 'whatsapp', status: 'connected' };
      for (const earlier of connections.list(context, connected)) disable(context, earlier.connectionId);
      const sealedSecret = context.secrets.seal(JSON.stringify(secret));
      return {
        success: true,
        connection: withoutSecret(connections.insert(context, { ...connected, phoneNumberId, sealedSecret })),
      };
    }),

    serve('POST /social-media/whatsapp/embedded-signup', { admin: true }, () =>
      refuseAsNotConfigured('WhatsApp sign-up'),
    ),

    serve('GET /social-media/whatsapp/templates', (context) => {
      const { phoneNumberId = '' } = context.query;
      if (!connections.findBy(context, { phoneNumberId, status: 'connected' })) refuseAsMissing('connection');
      return {
        sandbox: true,
        templates: sandboxTemplates.map(({ components = [], ...template }) =>
          context.query.components ? { ...template, components } : template,
        ),
      };
    }),
  ],
});
