/*
 * Reads and changes the firm's settings and its list of service types. The schemas check a request
 * before its handler runs, and settings are then merged into what is stored. Changing settings
 * needs the settings right, whereas adding a service type is also open to those who may write
 * matters, which saveServiceType decides for itself.
 */
import * as v from 'valibot';
import { SERVICE_CATEGORIES } from '#contract/attorneys/firm.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { inBoth } from '#contract/both-languages.ts';
import { optionalText, requiredName, shortText } from '#contract/field-shapes.ts';
import { defineArea } from '#server/platform/area.ts';
import { can, requirePermission } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { FIRM_AREA, firmSettings, serviceTypes } from '../firm-records.ts';

const permission = firmRoles.right('settings.write');

const notificationRule = v.object({
  enabled: v.boolean(),
  channels: v.array(shortText),
  offsets: v.optional(v.array(shortText)),
});

/**
 * Shared by the lists of a custom role. A list may be left out, and holds at most 100 entries.
 */
const keys = v.optional(v.pipe(v.array(shortText), v.maxLength(100)));

/**
 * The prefix marks a role as custom: 'att_role_k3' passes, while 'att_role_Senior' fails on its
 * capital letter. Valibot's object drops fields that are not named, so a new property of a role
 * has to be added here to be saved.
 */
const customRole = v.object({
  key: v.pipe(
    v.string(),
    v.regex(/^att_role_[a-z\d]+$/u, inBoth(['Not the key of a custom role.', 'Si ufunguo wa jukumu maalum.'])),
  ),
  label: v.optional(requiredName(inBoth(['Role name is required.', 'Jina la jukumu linahitajika.']))),
  description: optionalText,
  permissions: v.optional(v.custom<readonly string[]>((input) => v.is(keys, input))),
  tabs: keys,
  flows: keys,
  reports: keys,
  kpis: keys,
  active: v.optional(v.boolean()),
  basedOn: optionalText,
  createdAt: optionalText,
  updatedAt: optionalText,
});

/**
 * With partial, a request sends only the settings it changes. The inquiry number is 255 and nine
 * digits without a plus sign, or empty, in which case the shop's handoff uses the website's
 * number.
 */
const settingsChanges = v.partial(
  v.object({
    barCountry: v.pipe(v.string(), v.regex(/^[A-Z]{2}$/u, inBoth(['Choose a country.', 'Chagua nchi.']))),
    defaultCurrency: v.pipe(
      v.string(),
      v.regex(/^[A-Z]{3}$/u, inBoth(['A currency is three letters, such as TZS.', 'Sarafu ni herufi tatu, kama TZS.'])),
    ),
    letterhead: v.pipe(v.string(), v.maxLength(4000)),
    notificationDefaults: v.record(v.string(), notificationRule),
    enabledScope: v.array(shortText),
    scopeUnitMeta: v.record(v.string(), v.object({ labelEn: shortText, labelSw: shortText, sortOrder: v.number() })),
    customRoles: v.pipe(v.array(customRole), v.maxLength(100)),
    legalInquiryWhatsapp: v.pipe(
      v.string(),
      v.regex(/^(?:255\d{9})?$/u, inBoth(['Enter a Tanzanian mobile number.', 'Weka namba ya simu ya Tanzania.'])),
    ),
  }),
);

/**
 * With a serviceTypeId the input changes that type, and without one it adds a new type. A category
 * left out is read as 'other'.
 */
const serviceTypeInput = v.object({
  serviceTypeId: optionalText,
  name: shortText,
  category: v.optional(v.picklist(SERVICE_CATEGORIES), 'other'),
  milestoneTemplate: v.optional(v.array(requiredName())),
});

function saveServiceType(context: MemberContext, { serviceTypeId, ...input }: v.InferOutput<typeof serviceTypeInput>) {
  // Whoever opens cases may add a service from its picker; changing one is a setting.
  if (serviceTypeId || !can(context, firmRoles.right('matters.write'))) requirePermission(context, permission);
  // Comes after the check of rights, so a member without them is refused for that and not for the
  // name.
  if (!input.name) refuse(400, 'name_required', ['Name is required.', 'Jina linahitajika.']);
  return serviceTypeId ? serviceTypes.update(context, serviceTypeId, input) : serviceTypes.insert(context, input);
}

export const firmSettingsArea = defineArea({
  ...FIRM_AREA,
  routes: [
    // Accounting reads the bar country, for the tax notice on legal fees.
    serve('GET /attorneys/settings', { modules: ['attorneys', 'accounting'] }, (context) => ({
      ...firmSettings.read(context),
      tenantId: context.tenantId,
    })),
    serve('PATCH /attorneys/settings', { body: settingsChanges, permission }, (context) =>
      firmSettings.merge(context, context.body),
    ),
    serve('GET /attorneys/service-types', (context) => ({
      serviceTypes: serviceTypes.list(context, {}, { orderBy: 'name' }),
    })),
    serve('POST /attorneys/service-types', { body: serviceTypeInput }, (context) =>
      saveServiceType(context, context.body),
    ),
  ],
});
