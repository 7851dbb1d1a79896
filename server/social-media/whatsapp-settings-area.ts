/*
 * Reports and sets up the tenant's WhatsApp numbers. Apart from connecting a number, the routes
 * derive their answer from the list of connected lines, so no separate status is stored that could
 * disagree with it.
 */
import * as v from 'valibot';
import type { Words } from '#contract/wording.ts';
import { defineArea } from '#server/platform/area.ts';
import { say } from '#server/platform/language.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { requireAccountOwner } from '#server/solvane/records.ts';
import { connectedLines, connectLine, lineCredentials } from './connections.ts';

const NO_NUMBER: Words = ['No WhatsApp number is connected.', 'Hakuna namba ya WhatsApp iliyounganishwa.'];

export const whatsAppSettingsArea = defineArea({
  modules: ['messaging', 'microfinance', 'solvane'],
  routes: [
    serve('GET /whatsapp/settings', (context) => {
      // Being connected is the whole test, so each listed number is reported as active. With none,
      // the provider is left undefined.
      const connections = connectedLines(context).map(({ phoneNumberId }) => ({ phoneNumberId, status: 'active' }));
      return { connections, activeProvider: connections.length > 0 ? 'sandbox' : undefined };
    }),

    serve('POST /whatsapp/connections', { body: v.object({ credentials: lineCredentials }) }, (context) => {
      // Must stay ahead of `connectLine`, so that someone who does not own the account is refused
      // before a line is created.
      requireAccountOwner(context);
      return { connectionId: connectLine(context, context.body.credentials).connectionId };
    }),

    // The sandbox has one provider, whose numbers are active from the start.
    serve('POST /whatsapp/connections/activate', (context) =>
      connectedLines(context).length > 0 ? { ok: true } : refuse(409, 'not_connected', NO_NUMBER),
    ),

    serve('POST /whatsapp/connections/verify', (context) =>
      connectedLines(context).length > 0
        ? { healthy: true }
        : { healthy: false, lastVerificationError: say(NO_NUMBER) },
    ),
  ],
});
