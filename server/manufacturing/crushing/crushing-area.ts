/*
 * Serves the crushing settings, the question whether a company uses crushing, and the certifying
 * of records. Settings that come in are tested against `settingsShape` and merged into the stored
 * value; settings that go out pass through `settingsSeenBy`, which cuts them down to what the
 * member may see. The imports without names are needed for their side effects: `cost-rules.ts`,
 * for one, registers its rules as it loads.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { MODULE_KEYS } from '#contract/company/module-keys.ts';
import { requiredName, shortText } from '#contract/field-shapes.ts';
import { isDetails } from '#contract/manufacturing/action.ts';
import { CERTIFIABLE_TYPES } from '#contract/manufacturing/crushing/chain.ts';
import type { CrushingSettings } from '#contract/manufacturing/crushing/settings.ts';
import { defineArea } from '#server/platform/area.ts';
import { holdsModule } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { certify, certifyInput } from '../shared-mode/certification.ts';
import { modeSettingsEntries, nonNegative, requireRole, textList } from '../shared-mode/mode-rights.ts';
import { crushingAccess, crushingSettings, storedSettings, usesCrushing } from './crushing-rights.ts';
import './cost-rules.ts';
import './quarry-stock.ts';
import './dispatch-rules.ts';
import './production-rules.ts';
import './open-books.ts';

const named = { id: requiredName(), name: requiredName() };

/**
 * Loose objects let unknown keys through, such as the `type` that a location may carry. Fields
 * marked `nullish` accept null as well as absence, while the optional ones inside a product refuse
 * null.
 */
const settingsShape = v.looseObject({
  ...modeSettingsEntries,
  products: v.nullish(
    v.array(
      v.looseObject({
        ...named,
        kind: v.optional(v.picklist(['base', 'mix', 'raw'])),
        mix: v.optional(v.record(v.string(), nonNegative)),
        madiniRoyaltyPerTrip: v.optional(nonNegative),
        inventoryItemId: v.optional(shortText),
        aliases: v.optional(textList),
      }),
    ),
  ),
  processes: v.nullish(v.array(v.looseObject(named))),
  locations: v.nullish(v.array(v.looseObject(named))),
  equipmentTypes: v.nullish(textList),
  creditApprovedCustomers: v.nullish(textList),
  departmentProcessMap: v.nullish(v.record(v.string(), shortText)),
  salesCommissionPct: v.nullish(v.pipe(nonNegative, v.maxValue(100))),
  fuelReservoirMinLitres: v.nullish(nonNegative),
  ticketApprovalRequired: v.nullish(v.boolean()),
  cardApprovalRequired: v.nullish(v.boolean()),
  dispatchClearanceRequired: v.nullish(v.boolean()),
});

/**
 * `v.is` only tests the value, and the object goes on as it was sent. A transformation added to
 * `settingsShape` would therefore not reach what is stored.
 */
const settingsInput = v.object({
  settings: v.custom<Partial<CrushingSettings>>(
    (sent) => isDetails(sent) && v.is(settingsShape, sent),
    inBoth(['The settings are not valid.', 'Mipangilio si sahihi.']),
  ),
});

/**
 * There are three views: the processes alone without the manufacturing module, everything for
 * those who see prices, and for the rest everything but the royalty per trip and the sales
 * commission.
 */
function settingsSeenBy(context: MemberContext): Partial<CrushingSettings> {
  const settings = crushingSettings(context);
  // Other modules only tag their documents with a process.
  if (!holdsModule(context, ['manufacturing'])) return { processes: settings.processes };
  if (crushingAccess(context).seesPrices) return settings;
  // The undefined value comes after the spread so that it overrides the royalty. The products are
  // copied, which leaves the settings that were read unchanged.
  const products = settings.products.map((product) => ({ ...product, madiniRoyaltyPerTrip: undefined }));
  return { ...settings, products, salesCommissionPct: undefined };
}

export const crushingArea = defineArea({
  modules: ['manufacturing'],
  routes: [
    serve('GET /manufacturing/crushing/usage', { modules: MODULE_KEYS }, (context) => ({
      active: usesCrushing(context),
    })),

    serve(
      'GET /manufacturing/crushing/settings',
      { modules: ['manufacturing', 'accounting', 'procurement'] },
      (context) => ({ settings: settingsSeenBy(context) }),
    ),

    serve('PUT /manufacturing/crushing/settings', { body: settingsInput }, (context) => {
      // The condition is negated: it holds for a member without a crushing role, so whoever works
      // under one cannot change the settings.
      requireRole(!crushingAccess(context).role);
      return storedSettings.merge(context, context.body);
    }),

    serve('POST /manufacturing/crushing/actions/certify', { body: certifyInput }, (context) => {
      // The right to certify is asked before the record is touched. The list of types keeps this
      // route to crushing records.
      requireRole(crushingAccess(context).certifies);
      certify(context, CERTIFIABLE_TYPES, context.body);
      return { ok: true };
    }),
  ],
});
