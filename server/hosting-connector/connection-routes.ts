/*
 * Lets a company set up its link to the billing system and see what that link can do. The PUT
 * route seals the secrets and stores them beside the open settings, and present turns them into
 * yes-or-no flags before a connection is sent out. Status, saving, the inbound secret and the
 * event list use plain serve, so they work before a connection is complete; the others use
 * serveConnected and need one.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { shortText } from '#contract/field-shapes.ts';
import type { Connection } from '#contract/hosting/records.ts';
import { PRODUCTS } from '#server/outside/hosting/products.ts';
import { plannedRefusals } from '#server/outside/hosting/provider.ts';
import { serve } from '#server/platform/serve.ts';
import {
  connections,
  findConnection,
  idInput,
  inboundSecretOf,
  type SecretName,
  serveConnected,
} from './connection.ts';
import { inboundEvents, isAddressRange } from './inbound-hook.ts';

/**
 * The save route walks this list to decide what to seal, so a new SecretName must be added here
 * too; the type checks the spelling of the names but not that the list is complete.
 */
const SECRETS: SecretName[] = ['apiIdentifier', 'apiSecret', 'accessKey', 'inboundSharedSecret'];

/**
 * The action names are compared with those in plannedRefusals, so they must match exactly. A
 * refused action with true in the last place makes the whole check fail, while one with false is
 * merely reported as missing.
 */
const ACTIONS: [action: string, feature: string, required: boolean][] = [
  ['AddClient', inBoth(['Creating clients', 'Kuunda wateja']), true],
  ['AddOrder', inBoth(['Placing orders', 'Kuweka oda']), true],
  ['AcceptOrder', inBoth(['Accepting orders', 'Kukubali oda']), true],
  ['AddInvoicePayment', inBoth(['Recording payments', 'Kurekodi malipo']), true],
  ['UpdateInvoice', inBoth(['Cancelling invoices', 'Kughairi ankara']), false],
  ['UpgradeProduct', inBoth(['Changing packages', 'Kubadilisha vifurushi']), false],
  ['ModuleSuspend', inBoth(['Suspending services', 'Kusimamisha huduma']), false],
  ['ModuleTerminate', inBoth(['Terminating services', 'Kusitisha huduma']), false],
  ['DeleteOrder', inBoth(['Purging orders', 'Kufuta oda kabisa']), false],
  ['DeleteClient', inBoth(['Deleting clients', 'Kufuta wateja']), false],
];

const webAddress = v.pipe(
  shortText,
  v.regex(
    /^https?:\/\/[^\s/]+\S*$/,
    inBoth(['Enter a full address, starting with https://.', 'Weka anwani kamili, inayoanza na https://.']),
  ),
);

const connectionInput = v.object({
  baseUrl: webAddress,
  defaultCurrencyCode: shortText,
  apiIdentifier: shortText,
  apiSecret: shortText,
  accessKey: shortText,
  inboundSharedSecret: shortText,
  inventoryPublishDefaultCategory: shortText,
  tinCustomFieldId: shortText,
  additionalAllowedSourceUrls: v.array(webAddress),
  inboundAllowedIpCidrs: v.array(
    v.pipe(
      shortText,
      v.check(
        isAddressRange,
        inBoth(['Enter a range such as 203.0.113.0/24.', 'Weka kundi la anwani kama 203.0.113.0/24.']),
      ),
    ),
  ),
  orderProductGroupIds: v.array(idInput),
  hiddenProductIds: v.array(idInput),
});

/**
 * Takes the sealed values out of the reply and tells by the presence of a key whether a secret has
 * been saved. Connections leave these routes through here, so that not even the sealed text is
 * sent.
 */
function present({ sealed, ...connection }: Connection & { sealed: Partial<Record<SecretName, string>> }): Connection {
  return {
    ...connection,
    hasApiIdentifier: 'apiIdentifier' in sealed,
    hasApiSecret: 'apiSecret' in sealed,
    hasInboundSharedSecret: 'inboundSharedSecret' in sealed,
  };
}

export const connectionRoutes = [
  serve('GET /whmcs-connector/status', (context) => {
    const connection = findConnection(context);
    // Without a connection the result is undefined, so present is not called and JSON leaves the
    // key out.
    return { connection: connection && present(connection), sandbox: true };
  }),

  serve('PUT /whmcs-connector/connection', { body: connectionInput, admin: true }, (context) => {
    // The secrets are pulled out by name so that the rest can be stored as it is. A secret added
    // to the input but not to this list would end up in the draft unsealed.
    const { additionalAllowedSourceUrls, apiIdentifier, apiSecret, accessKey, inboundSharedSecret, ...open } =
      context.body;
    const typed = { apiIdentifier, apiSecret, accessKey, inboundSharedSecret };
    const before = findConnection(context);
    const sealed = { ...before?.sealed };
    // A secret left blank keeps the sealed value copied from the stored connection, so a form can
    // be saved again without typing the secrets anew. A filled one replaces it.
    for (const name of SECRETS) if (typed[name]) sealed[name] = context.secrets.seal(typed[name]);
    const draft = { ...open, sealed, allowedSourceUrls: [...new Set([open.baseUrl, ...additionalAllowedSourceUrls])] };
    // Saving again changes the stored connection and keeps its id, so nothing is inserted after
    // the first time.
    return present(
      before ? connections.update(context, before.connectionId, draft) : connections.insert(context, draft),
    );
  }),

  serveConnected('POST /whmcs-connector/connection/test', () => ({ productCount: PRODUCTS.length, sandbox: true })),

  serve('GET /whmcs-connector/connection/inbound-secret', { admin: true }, (context) => ({
    secret: inboundSecretOf(context),
  })),

  serveConnected('GET /whmcs-connector/capabilities', (context) => {
    const refused = new Set(plannedRefusals.list(context).map(({ action }) => action));
    // If only DeleteOrder is refused, missing(true) is empty, so ok stays true and DeleteOrder is
    // listed as optional. If AddOrder is refused, ok turns false.
    const missing = (wanted: boolean) =>
      ACTIONS.filter(([action, , required]) => required === wanted && refused.has(action)).map(([action]) => action);
    const capabilities = ACTIONS.map(([action, feature, required]) => ({
      action,
      feature,
      required,
      status: refused.has(action) ? 'denied' : 'allowed',
    }));
    return {
      ok: missing(true).length === 0,
      capabilities,
      missingRequired: missing(true),
      missingOptional: missing(false),
    };
  }),

  serveConnected('GET /whmcs-connector/product-groups', () => ({
    groups: Array.from(
      Map.groupBy(PRODUCTS, ({ groupId }) => groupId),
      ([groupId, products]) => ({
        groupId,
        productCount: products.length,
        sampleNames: products.map(({ name }) => name),
      }),
    ),
  })),

  serve('GET /whmcs-connector/events', (context) => ({ events: inboundEvents.latest(context, 50) })),
];
