/*
 * Keeps the collateral pledged for loans: it lists items, adds and edits them, and exports one
 * client's register as a file. A new item takes its client and loan from the application it
 * secures, or belongs to a client alone. Adding or editing an item writes the item first and then
 * restates the collateral value on its loan, so the loan's figure follows the stored items. Access
 * goes by branch scope, checked on the client, the application or the item itself.
 */
import * as v from 'valibot';
import { formatDayFirst, today } from '#contract/calendar-day.ts';
import { amount, requiredLongText, requiredName, shortText } from '#contract/field-shapes.ts';
import type { Collateral } from '#contract/microfinance/applications/application.ts';
import type { Client } from '#contract/microfinance/clients/client.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import { sumBy } from '#contract/money.ts';
import { inWords } from '#contract/wording.ts';
import { getInScope } from '#server/platform/company/branch-scope.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { downloadReply, reportFile } from '#server/platform/reports/table-report.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { changeRecord, createRecord } from '../change-log.ts';
import { institutionName } from '../client-messages.ts';
import { isSecurityInScope } from '../files/stored-files.ts';
import { clearableAmount, clearableText, withAnyReason } from '../input-shapes.ts';
import { loans } from '../loans/loan-records.ts';
import { pledgedValue } from '../loans/payout.ts';
import { applications, clients, collateral } from '../records.ts';

const details = v.object({
  type: requiredName(),
  description: requiredLongText,
  estimatedValue: amount,
  forcedSaleValue: clearableAmount,
  ownerName: clearableText,
  registrationNumber: clearableText,
  location: clearableText,
  photoUrls: v.optional(v.array(requiredLongText)),
});

const newCollateral = v.object({
  ...details.entries,
  applicationId: v.optional(shortText),
  clientId: v.optional(shortText),
});
/**
 * A change may name any part of the details. The application and the client are not among the
 * fields, and valibot's object drops unknown keys, so an edit cannot move an item to another
 * holder.
 */
const collateralChanges = v.object({ ...v.partial(details).entries, ...withAnyReason });

/** It secures an application, or is only on the client's file. */
function holderOf(
  context: MemberContext,
  { applicationId, clientId = '' }: Pick<Collateral, 'applicationId' | 'clientId'>,
) {
  // Without an application the client must be in scope, and no loan is set.
  if (!applicationId) return { clientId: getInScope(context, clients, clientId).clientId };
  const application = getInScope(context, applications, applicationId);
  // With an application, the client is read from it and not from the request, so an item cannot
  // name one client and secure the loan of another.
  return { applicationId, clientId: application.clientId, loanId: application.loanId };
}

/**
 * Must run after the item is stored, because the value is worked out again from the loan's whole
 * list instead of adding a difference. Repeating it therefore does no harm. An item whose loan is
 * not found passes through unchanged. The item is returned so that the routes can wrap their write
 * in this call.
 */
function restateLoan(context: TenantContext, item: Collateral): Collateral {
  const { loanId } = loans.find(context, item.loanId) ?? {};
  if (loanId) loans.update(context, loanId, { collateralValue: pledgedValue(collateral.list(context, { loanId })) });
  return item;
}

/**
 * The type of an item is free text, so this list is not complete: a kind that is missing here
 * appears in the Swahili register in the words of inWords.
 */
const KINDS_IN_SWAHILI: Partial<Record<string, string>> = {
  land: 'Ardhi',
  building: 'Jengo',
  vehicle: 'Chombo cha usafiri',
  equipment: 'Vifaa',
  business_stock: 'Stoki ya biashara',
  household_goods: 'Vyombo vya nyumbani',
  livestock: 'Mifugo',
  savings: 'Akiba',
  other: 'Nyingine',
};

/**
 * The headers stand in the order of the cells that registerOf builds, eight in each language. A
 * new column has to be added to both languages, to the rows and to the totals.
 */
const REGISTER_WORDS = {
  en: {
    title: 'Collateral Register',
    rule: 'Kept under regulation 41 of the Microfinance Regulations, 2019',
    headers: ['Type', 'Description', 'Owner', 'Registration', 'Location', 'Loan', 'Estimate (TZS)', 'Value (TZS)'],
    total: 'Total',
  },
  sw: {
    title: 'Rejesta ya Dhamana',
    rule: 'Imetunzwa chini ya kanuni ya 41 ya Kanuni za Huduma Ndogo za Fedha, 2019',
    headers: ['Aina', 'Maelezo', 'Mmiliki', 'Usajili', 'Mahali', 'Mkopo', 'Makadirio (TZS)', 'Thamani (TZS)'],
    total: 'Jumla',
  },
};

function registerOf(context: TenantContext, { clientId, clientNumber, fullName }: Client, language: 'en' | 'sw') {
  const { title, rule, headers, total } = REGISTER_WORDS[language];
  // Goes by client and not by loan, so items that secure no loan are listed too, with no loan
  // number.
  const items = collateral.list(context, { clientId });
  return {
    title: `${institutionName(context)}: ${title}`,
    notes: [`${fullName} · ${clientNumber} · ${formatDayFirst(today())}`, rule],
    headers,
    rows: items.map((item) => [
      (language === 'sw' && KINDS_IN_SWAHILI[item.type]) || inWords(item.type),
      item.description,
      item.ownerName || fullName,
      item.registrationNumber,
      item.location,
      loans.find(context, item.loanId)?.loanNumber,
      item.estimatedValue,
      pledgedValue([item]),
    ]),
    totals: [total, '', '', '', '', '', sumBy(items, (item) => item.estimatedValue), pledgedValue(items)],
  };
}

const permission = lending.right('manage_clients');

export const collateralRoutes = [
  serve('GET /mf/collateral', (context) => {
    const { applicationId, loanId, clientId } = context.query;
    const listed = collateral.list(context, { applicationId, loanId, clientId });
    // The query only narrows the list. Scope is judged for each item, so asking for another
    // branch's loan gives an empty list and not an error.
    return { collateral: listed.filter((item) => isSecurityInScope(context, item)) };
  }),

  serve('GET /mf/collateral/export', (context) => {
    const { clientId = '', format, lang } = context.query;
    const client = getInScope(context, clients, clientId);
    // Any language other than sw gives the English register.
    const register = registerOf(context, client, lang === 'sw' ? 'sw' : 'en');
    return downloadReply(reportFile(register, format, `collateral-${client.clientNumber}`));
  }),

  serve('POST /mf/collateral', { permission, body: newCollateral }, (context) => {
    // The holder is spread after the body, so the client found by holderOf replaces the one that
    // was sent.
    const draft = { ...context.body, ...holderOf(context, context.body), status: 'pending_valuation' };
    return reply(201, restateLoan(context, createRecord(context, collateral, draft)));
  }),

  serve('PUT /mf/collateral/:collateralId', { permission, body: collateralChanges }, (context) => {
    const item = collateral.get(context, context.params.collateralId);
    // An item outside the member's scope is answered as missing, which does not give away that it
    // exists.
    if (!isSecurityInScope(context, item)) refuseAsMissing(collateral.noun);
    const { editReason: reason, photoUrls: added = [], ...changes } = context.body;
    // Photos can be added by an edit but not removed. Stored ones keep their place and repeats are
    // dropped: a and b stored, with b and c sent, gives a, b, c.
    const photoUrls = [...new Set([...(item.photoUrls ?? []), ...added])];
    return restateLoan(
      context,
      changeRecord(context, collateral, item.collateralId, { ...changes, photoUrls }, { reason }),
    );
  }),
];
