import * as v from 'valibot';
import { isInForce } from '#contract/accounting/document-status.ts';
import { inBoth } from '#contract/both-languages.ts';
import { CATALOGUE_TYPES, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { ORDER_KEY } from '#contract/manufacturing/order.ts';
import { isWorkedOut } from '#contract/manufacturing/worked-out.ts';
import { inShillings } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { withFactsOfOthers } from '#server/accounting/documents/shared-documents.ts';
import { hotelRights } from '#server/hotel/hotel-rights.ts';
import { defineArea } from '#server/platform/area.ts';
import { isInScope } from '#server/platform/company/branch-scope.ts';
import { can, requireModule } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import type { Condition } from '#server/platform/store/query.ts';
import { type ActionRecord, actions } from './action-records.ts';
import { admitWriter, rulesOf } from './action-rules.ts';
import { tradeInScope } from './branch-books.ts';
import { detailsShape } from './details-shape.ts';
import { saleSums } from './factory/sale-sums.ts';
import { recordAction } from './record-action.ts';

const READ_BY_HOTELS = new Set([...CATALOGUE_TYPES, 'stock-receive']);

const newAction = v.object({
  actionType: v.pipe(
    v.string(),
    v.maxLength(60),
    v.regex(
      /^[a-z][a-z\d]*(-[a-z\d]+)*$/,
      inBoth([
        'An action type is lower-case words joined by hyphens.',
        'Aina ya rekodi ni maneno ya herufi ndogo yaliyounganishwa kwa vistari.',
      ]),
    ),
    v.notValue(
      'record-amendment',
      inBoth(['A correction is asked for as an amendment.', 'Marekebisho huombwa kwenye sehemu ya marekebisho.']),
    ),
  ),
  details: detailsShape,
});

function present(action: ActionRecord): ManufacturingAction {
  const { actionId, actionType, details, summary, createdAt, updatedAt, actorUserId, voidedAt, summedCount } = action;
  return { actionId, actionType, details, summary, createdAt, updatedAt, actorUserId, voidedAt, summedCount };
}

/** The tax authority knows the record's invoice as it was filed, whatever is corrected since. */
function withReceipt(context: MemberContext, action: ManufacturingAction): ManufacturingAction {
  const { documentIds = {} } = actions.get(context, action.actionId);
  const invoices = Object.values(documentIds).flatMap((id) => documents.find(context, id) ?? []);
  const filed = invoices.find((invoice) => invoice.fiscalReceiptNumber && isInForce(invoice));
  if (!filed) return action;
  const [{ filedAs } = filed] = withFactsOfOthers(context, [filed]);
  const amount = filedAs?.totalAmount ?? inShillings(filed.totalAmount, filed);
  return { ...action, filedReceipt: { invoice: filed.referenceNumber, amount } };
}

const newestFirst = (one: ActionRecord, other: ActionRecord) => other.createdAt.localeCompare(one.createdAt);

function seenBy(context: MemberContext, listed: ActionRecord[]): ManufacturingAction[] {
  const types = new Set(listed.map(({ actionType }) => actionType));
  const views = new Map(
    [...types].map((type) => [type, rulesOf(type).flatMap(({ viewFor }) => viewFor?.(context) ?? [])]),
  );
  return listed.flatMap((action) => {
    let seen: ActionRecord | undefined = action;
    for (const view of views.get(action.actionType) ?? []) seen &&= view(seen);
    const elsewhere = !isInScope(context.member, action) && { isElsewhere: true as const };
    return seen ? { ...present(seen), ...elsewhere } : [];
  });
}

export const actionsArea = defineArea({
  modules: ['manufacturing', 'hotel'],
  routes: [
    serve('GET /manufacturing/actions', (context) => {
      const { type = '', id, order, limit, includeVoided, summed } = context.query;
      const isForHotel = READ_BY_HOTELS.has(type) && can(context, hotelRights.right('catalogue.read'));
      if (!isForHotel) requireModule(context, ['manufacturing']);
      if (summed && type === 'sale-record') return { actions: seenBy(context, saleSums(context)) };
      const where = {
        actionId: id,
        actionType: type || undefined,
        isVoided: includeVoided === '1' ? undefined : false,
      };
      const conditions: Condition[] = order ? [[`data -> '$.details' ->> ? = ?`, `$."${ORDER_KEY}"`, order]] : [];
      if (id) return { actions: seenBy(context, actions.list(context, where)).map((one) => withReceipt(context, one)) };
      const most = Math.trunc(Number(limit));
      const isLimited = Number.isSafeInteger(most) && most > 0;
      return {
        actions: seenBy(
          context,
          isLimited
            ? actions
                .list(context, where, { conditions: tradeInScope(context), descending: true, limit: most })
                .toSorted(newestFirst)
            : actions.list(context, where, { conditions }),
        ),
      };
    }),

    serve('POST /manufacturing/actions', { body: newAction }, (context) => {
      const { actionType, details: sent } = context.body;
      const details = Object.fromEntries(Object.entries(sent).filter(([key]) => !isWorkedOut(actionType, key)));
      admitWriter(context, actionType, details);
      return reply(201, { action: seenBy(context, [recordAction(context, actionType, details)])[0] });
    }),
  ],
});
