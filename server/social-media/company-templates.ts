import { submissionProblem, type TemplatePayload } from '#contract/social-media/template-payload.ts';
import type { WhatsAppTemplate } from '#contract/social-media/whatsapp-template.ts';
import type { Words } from '#contract/wording.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { say } from '#server/platform/language.ts';
import { refuse } from '#server/platform/refuse.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';
import { sandboxTemplates } from './sandbox-templates.ts';

const changes = defineCompanyValue<{ submitted: WhatsAppTemplate[]; deleted: string[] }>(
  'whatsapp-templates',
  { submitted: [], deleted: [] },
  { module: 'social_media' },
);

/** The company's own templates, then those of the sandbox that it has kept. All its numbers share them. */
export function templatesOf(context: TenantContext): WhatsAppTemplate[] {
  const { submitted, deleted } = changes.read(context);
  return [...submitted, ...sandboxTemplates.filter(({ name }) => !deleted.includes(name))];
}

export const findTemplate = (context: TenantContext, name: string) =>
  templatesOf(context).find((template) => template.name === name);

export function submitTemplate(context: TenantContext, payload: TemplatePayload) {
  const { name, category, language, headerType, headerText, bodyText, footerText } = payload;
  const problem: Words | undefined = findTemplate(context, name)
    ? ['A template of this name exists already.', 'Kiolezo chenye jina hili tayari kipo.']
    : submissionProblem(payload);
  if (problem) refuse(400, 'template_refused', problem, { detail: say(problem) });
  const components = [
    ...(headerType ? [{ type: 'HEADER', format: headerType, text: headerText }] : []),
    { type: 'BODY', text: bodyText },
    ...(footerText ? [{ type: 'FOOTER', text: footerText }] : []),
  ];
  const template = { name, category, language, components, status: 'PENDING' };
  changes.merge(context, { submitted: [template, ...changes.read(context).submitted] });
  return { ok: true, status: template.status };
}

export function deleteTemplate(context: TenantContext, name: string): void {
  if (!findTemplate(context, name)) refuseAsMissing('template');
  const { submitted, deleted } = changes.read(context);
  changes.merge(context, {
    submitted: submitted.filter((template) => template.name !== name),
    deleted: [...deleted, name],
  });
}

/** The oldest submission that waits for its review. */
export const nextForReview = (context: TenantContext) =>
  changes.read(context).submitted.findLast(({ status }) => status === 'PENDING');

export function reviewNext(context: TenantContext, status: 'APPROVED' | 'REJECTED'): void {
  const next = nextForReview(context);
  const submitted = changes
    .read(context)
    .submitted.map((template) => (template.name === next?.name ? { ...template, status } : template));
  changes.merge(context, { submitted });
}
