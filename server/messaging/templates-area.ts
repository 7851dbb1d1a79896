/*
 * Keeps the message templates of a tenant, sends single messages from them by SMS, WhatsApp or
 * email, and lists what was sent. On sending, requireOutreach first settles whether the member may
 * write to this recipient; sendTemplate then finds the wording, fills in the values and hands the
 * text to the channel. Wording is sought among the stored templates, then the built-in ones, then
 * the notification catalog. Both listing and sending go through inReadersWords, so a member sees a
 * template in the words in which it would go out.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { MODULE_KEYS, OUTREACH_MODULES } from '#contract/company/module-keys.ts';
import { isEmailAddress } from '#contract/email-address.ts';
import { optionalText, requiredLongText, requiredName } from '#contract/field-shapes.ts';
import type { NotificationTemplate } from '#contract/messaging/notification-requests.ts';
import {
  DEFAULT_TEMPLATES,
  extractTemplateVars,
  fillTemplate,
  sampleValues,
  TEMPLATE_CHANNELS,
  type TemplateFields,
} from '#contract/messaging/templates.ts';
import { effectiveWording } from '#contract/notifications/catalog.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { employees } from '#server/hr-payroll/people/employees.ts';
import { catalog, withOwnWording } from '#server/notifications/catalog.ts';
import { defineArea } from '#server/platform/area.ts';
import { listInView } from '#server/platform/company/branch-scope.ts';
import { companyOf, members } from '#server/platform/company/members.ts';
import { requireModule } from '#server/platform/company/rights.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { readersLanguage, say } from '#server/platform/language.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';
import { pagingOf } from '#server/platform/store/query.ts';
import { deliveries } from './deliveries.ts';
import { messageSums, pageOfLog } from './message-log.ts';
import { dispatchMessage } from './sent-messages.ts';
import { sendSms, sendWhatsApp } from './text-messages.ts';

/**
 * The key is also the id, so a PUT finds its template by the key in the body.
 */
const templates = defineCollection<TemplateFields, 'key'>({
  name: 'notification-templates',
  module: 'messaging',
  noun: 'template',
  idField: 'key',
});

const templateInput = v.object({
  key: requiredName(inBoth(['A template needs a key.', 'Kiolezo kinahitaji ufunguo.'])),
  name: requiredName(inBoth(['A template needs a name.', 'Kiolezo kinahitaji jina.'])),
  bodyTemplate: requiredLongText,
  channels: v.array(v.picklist(TEMPLATE_CHANNELS)),
});

/**
 * Phone and email are both optional because the channel decides which is needed. The check on the
 * address comes later, while sending.
 */
const sendInput = v.object({
  templateKey: v.string(),
  channel: v.picklist(TEMPLATE_CHANNELS),
  recipientPhone: optionalText,
  recipientEmail: optionalText,
  variables: v.optional(v.record(v.string(), v.union([v.string(), v.number()]))),
});

const defaultOf = (key: string) => DEFAULT_TEMPLATES.find((template) => template.key === key);

/** A text that is still a built-in one, whoever stored it, reads and goes out in the language of whoever uses it. */
function inReadersWords<Template extends TemplateFields>(template: Template): Template {
  // Name and body are judged apart: with a rewritten body and an untouched name, the name still
  // changes language and the body stays as written.
  const { key, name, bodyTemplate } = template;
  const preset = defaultOf(key);
  if (!preset) return template;
  // The pairs hold both languages, so a preset stored in Swahili is recognised too and reads in
  // English for an English reader.
  const names = [preset.name, preset.swahiliName] as const;
  const bodies = [preset.bodyTemplate, preset.swahiliBody] as const;
  return {
    ...template,
    name: names.includes(name) ? say(names) : name,
    bodyTemplate: bodies.includes(bodyTemplate) ? say(bodies) : bodyTemplate,
  };
}

function present(template: TemplateFields): NotificationTemplate {
  // The variables are taken from the body after the language is chosen, so they match the text
  // shown beside them. A key without a preset has no category.
  const { key, name, bodyTemplate: body, channels } = inReadersWords(template);
  return {
    id: key,
    key,
    name,
    body,
    channels,
    category: defaultOf(key)?.category,
    variables: extractTemplateVars(body),
  };
}

/** A module's own notification, in the company's wording, where no template has its key. */
function catalogued(context: TenantContext, key: string) {
  const notification = catalog.get(key);
  // The SMS wording serves every channel here, email included. A notification without one counts
  // as not found, and sendTemplate then refuses the key as missing.
  const bodyTemplate = notification && effectiveWording(withOwnWording(context, notification), 'smsBody');
  return notification && bodyTemplate ? { name: notification.name, bodyTemplate } : undefined;
}

function sendTemplate(context: TenantContext, request: v.InferOutput<typeof sendInput>): void {
  const { templateKey, channel, recipientPhone: to = '', recipientEmail = '', variables } = request;
  // The stored template goes first, so a company's own version wins over the preset with the same
  // key.
  const stored = templates.find(context, templateKey) ?? defaultOf(templateKey);
  const template = stored ? inReadersWords(stored) : (catalogued(context, templateKey) ?? refuseAsMissing('template'));
  const companyName = companyOf(context).displayName;
  // Given variables come last and may override the company's name. With none given the text is
  // filled with sample values, over which the real company name is laid. An empty object counts as
  // given, so it brings in no samples.
  const body = fillTemplate(
    template.bodyTemplate,
    variables
      ? { companyName, company: companyName, ...variables }
      : { ...sampleValues(readersLanguage()), companyName },
  );

  // A missing phone arrives as an empty text and is left to the checks in sendSms and
  // sendWhatsApp. Only the email address has to be checked here.
  if (channel === 'sms') return void sendSms(context, { to, body, templateKey, messageGroup: templateKey });
  if (channel === 'whatsapp') return sendWhatsApp(context, { to, body, templateKey });
  if (!isEmailAddress(recipientEmail))
    refuse(400, 'invalid_email', ['Not a valid email address.', 'Barua pepe si sahihi.']);
  // The template's name becomes the subject.
  dispatchMessage(context, { channel, to: recipientEmail, subject: template.name, text: body }, { templateKey });
}

/** Whoever works in Teamwork tells a colleague by phone of a task, and writes to nobody else. */
function requireOutreach(context: MemberContext, request: v.InferOutput<typeof sendInput>): void {
  const { templateKey, channel, recipientPhone } = request;
  // Normalizing both sides lets 0712… match 255712…. The check for a phone comes first so that a
  // colleague without one cannot match a request that also lacks one.
  const isColleagues = ({ phone }: { phone?: string | undefined }) =>
    Boolean(phone) && normalizePhone(phone) === normalizePhone(recipientPhone);
  // Email is left out because the recipient is recognised by phone number alone.
  const isTaskNotice = templateKey === 'task_assigned' && channel !== 'email';
  // A colleague may be a member or an employee; one match in either list is enough to go without
  // the outreach modules.
  if (isTaskNotice && [...members.list(context), ...employees.list(context)].some(isColleagues)) return;
  requireModule(context, OUTREACH_MODULES);
}

export const templatesArea = defineArea({
  modules: ['messaging', 'crm'],
  routes: [
    serve('GET /notifications', (context) => {
      // `summed` wins over `withSms`, and both win over the plain list. That list is cut only when
      // a limit is asked for.
      const { summed, withSms, channel, limit } = context.query;
      if (summed) return { sums: messageSums(context) };
      if (withSms) return pageOfLog(context, context.query);
      const most = limit ? pagingOf(context.query).limit : undefined;
      const where = { channel: channel || undefined };
      return { deliveries: listInView(context, deliveries, where, { descending: true, limit: most }) };
    }),

    serve('GET /notifications/templates', (context) => ({ templates: templates.list(context).map(present) })),

    serve('POST /notifications/templates', { body: templateInput }, (context) => {
      // Looks for the key before inserting, so an existing template is refused with 409 and
      // changed only through PUT.
      if (templates.find(context, context.body.key))
        refuse(409, 'template_exists', [
          'A template with this key already exists.',
          'Kiolezo chenye ufunguo huu tayari kipo.',
        ]);
      return present(templates.insert(context, context.body));
    }),

    serve('PUT /notifications/templates', { body: templateInput }, (context) =>
      present(templates.update(context, context.body.key, context.body)),
    ),

    serve('POST /notifications/send', { body: sendInput, modules: MODULE_KEYS }, (context) => {
      // The route admits members of all modules in MODULE_KEYS, wider than the area's own two.
      // This call narrows that again, so it has to come before the message is sent.
      requireOutreach(context, context.body);
      sendTemplate(context, context.body);
      return { status: 'sent' };
    }),
  ],
});
