/*
 * Answers the requests of the coffee pages: settings, stock ledger, movements, sign-off and the
 * late price of a sale. The shapes below are handed to serve for the bodies, and most handlers
 * then ask coffee-rights what the caller may do. The work itself is left to the stock ledger, the
 * movement rules, the shared certification and priceSale.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { positiveAmount, shortText } from '#contract/field-shapes.ts';
import { isDetails } from '#contract/manufacturing/action.ts';
import { CERTIFIABLE_TYPES, isFlowOn } from '#contract/manufacturing/coffee/chain.ts';
import type { CoffeeSettings } from '#contract/manufacturing/coffee/settings.ts';
import { defineArea } from '#server/platform/area.ts';
import { isAdmin } from '#server/platform/company/rights.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { auditAction } from '../record-action.ts';
import { certify, certifyInput, liveActionOf } from '../shared-mode/certification.ts';
import { modeSettingsEntries, nonNegative, requireRole, textList } from '../shared-mode/mode-rights.ts';
import {
  coffeeAccess,
  coffeeSettings,
  mayRecord,
  requireInScope,
  requireSite,
  storedSettings,
} from './coffee-rights.ts';
import { priceSale } from './money-rules.ts';
import { decideMovement, decisionInput, movementRegister } from './movements.ts';
import { stockLedger } from './stock-ledger.ts';

const percentage = v.pipe(nonNegative, v.maxValue(100));

const figuresByKey = v.nullish(v.record(v.string(), nonNegative));

/**
 * Loose, so a key that is not listed here passes without being checked.
 */
const settingsShape = v.looseObject({
  ...modeSettingsEntries,
  moistureTarget: v.nullish(v.object({ min: v.optional(percentage), max: v.optional(percentage) })),
  moistureAcceptThreshold: v.nullish(percentage),
  deductionRatePerPoint: v.nullish(percentage),
  deductionWaivedForSources: v.nullish(textList),
  bagTareStandards: v.nullish(v.array(v.object({ name: shortText, tarePct: percentage }))),
  bagStandards: v.nullish(v.array(v.object({ name: shortText, netKg: nonNegative, tareKg: nonNegative }))),
  cropTypes: v.nullish(textList),
  supplierClasses: v.nullish(textList),
  parchmentOutturnPct: v.nullish(percentage),
  stageValuationRates: figuresByKey,
  movementApprovalLimitsKg: figuresByKey,
  movementApprovalRequired: v.nullish(v.boolean()),
  enabledTabs: v.nullish(textList),
});

/**
 * v.is only tests the value, so the handler gets the settings just as they were sent. One bad
 * figure, such as a moistureTarget.max of 101, fails them all with the one message.
 */
const settingsInput = v.object({
  settings: v.custom<CoffeeSettings>(
    (sent) => isDetails(sent) && v.is(settingsShape, sent),
    inBoth(['The settings are not valid.', 'Mipangilio si sahihi.']),
  ),
});

const priceInput = v.object({
  actionId: v.string(),
  pricePerKg: positiveAmount,
  vatPct: v.optional(percentage),
});

/**
 * Brings a bound of the period to one ISO form: 2026-03-01 becomes 2026-03-01T00:00:00.000Z. A
 * bound left out is read as an empty text, which gives an invalid Date, so a missing and a
 * misspelt bound are refused alike.
 */
function instantOf(text = ''): string {
  const moment = new Date(text);
  return Number.isNaN(moment.getTime())
    ? refuse(400, 'invalid_period', [
        'Enter the start and the end of the period.',
        'Weka kipindi kwa muda wa kuanza na wa mwisho.',
      ])
    : moment.toISOString();
}

export const coffeeArea = defineArea({
  modules: ['manufacturing'],
  routes: [
    serve('GET /manufacturing/coffee/settings', (context) => {
      const { settings } = storedSettings.read(context);
      const { seesPrices, runs } = coffeeAccess(context);
      // Read from the store and not through coffeeSettings, so that null can say that nothing has
      // been saved yet.
      if (!settings) return { settings: null };
      // The rates are blanked in a copy, for those who neither see prices nor run the valuation
      // that needs them.
      return {
        settings: seesPrices || runs('stock-valuation') ? settings : { ...settings, stageValuationRates: undefined },
      };
    }),

    serve('PUT /manufacturing/coffee/settings', { body: settingsInput }, (context) => {
      requireRole(isAdmin(context.member) || context.member.roles.includes('factory_manager'));
      return storedSettings.merge(context, context.body);
    }),

    serve('GET /manufacturing/coffee/stock-ledger', (context) => {
      const { from, to, locationId } = context.query;
      const access = coffeeAccess(context);
      requireRole(access.opens('coffee-batches') || access.opens('coffee-warehouse') || access.runs('stock-valuation'));
      // A named place must be one of the caller's own. Without a name, worksAt itself becomes the
      // filter, so the ledger covers the caller's places alone.
      if (locationId) requireSite(access, locationId);
      return stockLedger(
        context,
        instantOf(from),
        instantOf(to),
        locationId ? (place) => place === locationId : access.worksAt,
      );
    }),

    serve('GET /manufacturing/coffee/movements', movementRegister),

    serve('POST /manufacturing/coffee/movements/decide', { body: decisionInput }, (context) => {
      decideMovement(context, context.body);
      return { ok: true };
    }),

    serve('POST /manufacturing/coffee/actions/certify', { body: certifyInput }, (context) => {
      requireRole(coffeeAccess(context).certifies);
      certify(context, CERTIFIABLE_TYPES, context.body);
      return { ok: true };
    }),

    serve('POST /manufacturing/coffee/sale/price', { body: priceInput }, (context) => {
      // Seeing prices is not enough: the caller must also be able to record a sale.
      requireRole(coffeeAccess(context).seesPrices && mayRecord(context, 'coffee-sale'));
      requireInScope(isFlowOn(coffeeSettings(context), 'coffee-sale'));
      const sale = liveActionOf(context, context.body.actionId, ['coffee-sale']);
      priceSale(context, sale, context.body);
      // Comes last, so a price that is refused, as on a sale already priced, leaves no such audit
      // entry.
      auditAction(context, 'priced', sale);
      return { ok: true };
    }),
  ],
});
