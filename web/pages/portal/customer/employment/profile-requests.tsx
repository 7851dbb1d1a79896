/*
 * Lets an employee ask HR to change a profile field and lists the earlier requests. A request is
 * an ordinary helpdesk case: askForChange writes the field, value and reason into the case's text,
 * and isProfileChange later picks such cases out of the full list by their subject. The subject
 * wording therefore links the two halves, and changing it in one place affects the other.
 */
import type { HelpdeskCase } from '#contract/hr-payroll/helpdesk-case.ts';
import { lang } from '#core/language.ts';
import { FormCard } from '#features/hr/self-service/form-card.tsx';
import { selfService } from '#features/hr/self-service/portal-data.ts';
import { caseStatuses } from '#features/hr/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { vocabulary } from '#ui/vocabulary.ts';

const MOST_LISTED = 8;
/**
 * Serves as the starting form, the state after sending, and the type askForChange accepts. Its
 * field, Other, is also the one choice that validation lets through without a value.
 */
const BLANK = { field: 'Other', value: '', reason: '' };

/** HR reads the English name, which is also the stored value. */
const changeable = vocabulary<string>({
  Other: ['Other', 'Nyingine'],
  'Full name': ['Full name', 'Jina kamili'],
  Phone: ['Phone', 'Simu'],
  Email: ['Email', 'Barua pepe'],
  'Bank account': ['Bank account', 'Akaunti ya benki'],
  'NSSF No.': ['NSSF No.', 'Namba ya NSSF'],
  TIN: ['TIN', 'TIN'],
});

/**
 * A general case counts when its subject mentions "profile" in any letter case; another category
 * needs the full "profile change". So "Update my profile" is listed as a general case but not
 * under a different category.
 */
const isProfileChange = ({ subject, category }: HelpdeskCase) =>
  (category === 'general' ? /profile/i : /profile change/i).test(subject);

/**
 * The whole request travels as plain text lines. A blank value is written as "(see details)",
 * which validation allows just for Other, where the reason has to carry the request.
 */
function askForChange({ field, value, reason }: typeof BLANK) {
  const lines = [
    `Field: ${field}`,
    `Proposed value: ${value.trim() || '(see details)'}`,
    `Reason: ${reason.trim()}`,
    '',
    'Please review and update the employee record if approved.',
  ];
  // Choosing Phone gives the subject "Profile change: Phone", which isProfileChange recognises in
  // the list below the form.
  return selfService.call('POST /hr-payroll/me/cases', {
    body: {
      category: 'general',
      priority: 'medium',
      subject: `Profile change: ${field}`,
      description: lines.join('\n'),
    },
  });
}

export function ProfileRequests() {
  const cases = selfService.useList('GET /hr-payroll/me/cases', 'cases?');
  const form = useForm({
    initial: BLANK,
    // Yields false when the value is acceptable and the message when it is not. Phone with only
    // spaces is refused, since the value is trimmed first; Other with nothing entered passes. The
    // reason is covered by the required text on its own field.
    validate: ({ field, value }) => ({
      value:
        field !== BLANK.field &&
        !value.trim() &&
        lang('Enter the proposed new value.', 'Andika taarifa mpya unayopendekeza.'),
    }),
    submit: askForChange,
    failure: lang('Could not send request.', 'Imeshindwa kutuma ombi.'),
    // Runs after useForm has returned, so it can refer to form although it is written inside that
    // call.
    onSaved() {
      form.reset(BLANK);
      toast(
        lang(
          'Sent to HR for approval. Your profile will not change until they update it.',
          'Limetumwa kwa HR. Wasifu wako hautabadilika hadi wausasishe.',
        ),
      );
    },
  });
  // Cases are filtered before ShortList applies its limit, so unrelated helpdesk cases do not take
  // up any of the 8 places.
  return (
    <>
      <FormCard
        title={lang('Ask for a change to your profile', 'Omba mabadiliko ya wasifu wako')}
        form={form}
        submitLabel={lang('Send to HR', 'Tuma kwa HR')}
      >
        <SelectField label={lang('Field', 'Taarifa')} field={form.fields.field} options={changeable.options()} />
        <TextField label={lang('Proposed value', 'Taarifa mpya')} field={form.fields.value} />
        <TextField
          label={WORDS.reason()}
          required={lang('Add a short reason for HR.', 'Andika sababu fupi kwa HR.')}
          field={form.fields.reason}
        />
      </FormCard>
      <Card title={lang('Recent profile requests', 'Maombi ya karibuni ya wasifu')}>
        <Loaded resource={cases}>
          {(all) => (
            <ShortList
              most={MOST_LISTED}
              empty={lang('No profile change requests yet.', 'Bado hakuna maombi ya kubadili wasifu.')}
            >
              {all.filter(isProfileChange).map(({ caseId, subject, status }) => (
                <Item
                  key={caseId}
                  title={subject}
                  trailing={<Badge tone={caseStatuses.look(status).tone}>{caseStatuses.label(status)}</Badge>}
                />
              ))}
            </ShortList>
          )}
        </Loaded>
      </Card>
    </>
  );
}
