import * as v from 'valibot';
import { clientInput, isSubscriber, packageInput } from '#contract/agency/agency.ts';
import { optionalText } from '#contract/field-shapes.ts';
import { defineAgency } from '#server/agency/define-agency.ts';
import { defineArea } from '#server/platform/area.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { connections } from './connections.ts';

const agency = defineAgency('social', 'social_media');
const { clients, packages } = agency;

const assignment = v.object({ connectionId: v.string(), clientId: v.nullable(v.string()) });

export const socialAgencyArea = defineArea({
  modules: ['social_media'],
  routes: [
    serve('GET /social-media/clients', (context) => ({ clients: clients.list(context) })),

    serve('POST /social-media/clients', { body: clientInput }, (context) => agency.saveClient(context, context.body)),

    serve('PATCH /social-media/clients/:clientId', { body: clientInput }, (context) =>
      agency.saveClient(context, context.body, context.params.clientId),
    ),

    serve('DELETE /social-media/clients/:clientId', (context) => {
      const { clientId } = context.params;
      clients.remove(context, clientId);
      for (const { connectionId } of connections.list(context, { clientId })) {
        connections.update(context, connectionId, { clientId: undefined });
      }
      return { ok: true };
    }),

    serve('POST /social-media/connections/assign-client', { body: assignment }, (context) => {
      const { connectionId, clientId } = context.body;
      connections.update(context, connectionId, {
        clientId: clientId ? clients.get(context, clientId).clientId : undefined,
      });
      return { ok: true };
    }),

    serve('GET /social-media/clients/:clientId/bills', (context) => ({
      bills: agency.billsOf(context, context.params.clientId),
    })),

    serve('POST /social-media/clients/:clientId/bill', { body: v.object({ packageId: optionalText }) }, (context) => {
      const client = clients.get(context, context.params.clientId);
      const charge =
        agency.standingCharge(context, client, isSubscriber(client) ? context.body.packageId : '') ??
        refuse(400, 'social_fee_zero', [
          'The client has neither a package nor a fee.',
          'Mteja hana kifurushi wala ada.',
        ]);
      return agency.raiseBill(context, client, charge);
    }),

    serve('GET /social-media/packages', (context) => ({ packages: packages.list(context) })),

    serve('POST /social-media/packages', { body: packageInput }, (context) => packages.insert(context, context.body)),

    serve('PATCH /social-media/packages/:packageId', { body: packageInput }, (context) =>
      packages.update(context, context.params.packageId, context.body),
    ),

    serve('DELETE /social-media/packages/:packageId', (context) => {
      agency.removePackage(context, context.params.packageId);
      return { ok: true };
    }),
  ],
});
