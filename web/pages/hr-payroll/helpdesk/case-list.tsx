/*
 * Lists the helpdesk cases, opens the form for a new one and moves a case along its statuses. View
 * draws the table from the shared cases resource, and each row gets its action from advanceCase.
 * The order of caseStatuses.values drives that action, so it doubles as the order of the workflow.
 */
import type { CaseInput, HelpdeskCase } from '#contract/hr-payroll/helpdesk-case.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { EmployeeField } from '#features/hr/people-fields.tsx';
import { distinctName } from '#features/hr/people.ts';
import { caseStatuses, priorities } from '#features/hr/terms.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { selectAnEmployee } from '../common-words.ts';
import { byStatus } from '../status-filter.ts';

const cases = hrData.list('GET /hr-payroll/cases', 'cases?');

/**
 * The keys are the values sent and stored with a case; each pair holds the English and the Swahili
 * label.
 */
const categories = vocabulary({
  general: ['General', 'Jumla'],
  payroll: ['Payroll', 'Mshahara'],
  leave: ['Leave', 'Likizo'],
  benefits: ['Benefits', 'Mafao'],
  contract: ['Contract and letters', 'Mkataba na barua'],
  grievance: ['Grievance', 'Malalamiko'],
});

/**
 * Required makes the optional fields of CaseInput present, so that each form field has a starting
 * value. The employee is added because the form asks for one.
 */
type NewCase = Required<CaseInput> & { employeeId: string };

export function openCaseDialog() {
  return openFormDialog<NewCase, unknown>({
    id: 'caseModal',
    messageId: 'cs-err',
    title: lang('New Case', 'Suala Jipya'),
    initial: { employeeId: '', subject: '', category: 'general', priority: 'medium', description: '' },
    // The spread comes first so that the trimmed texts after it take precedence; employee,
    // category and priority go as chosen. A description of nothing but spaces is sent as
    // undefined.
    submit: (values) =>
      hrData.call('POST /hr-payroll/cases', {
        body: {
          ...values,
          subject: values.subject.trim(),
          description: values.description.trim() || undefined,
          createdByUserId: actingUserId(),
        },
      }),
    success: lang('Case submitted', 'Suala limewasilishwa'),
    body: ({ fields }) => (
      <>
        <TextField
          id="cs-subject"
          label={lang('Subject', 'Mada')}
          field={fields.subject}
          required={lang('Subject is required.', 'Mada inahitajika.')}
        />
        <EmployeeField id="cs-emp" field={fields.employeeId} required={selectAnEmployee()} />
        <SelectField id="cs-cat" label={WORDS.category()} field={fields.category} options={categories.options()} />
        <SelectField
          id="cs-prio"
          label={lang('Priority', 'Kipaumbele')}
          field={fields.priority}
          options={priorities.options()}
        />
        <TextAreaField id="cs-desc" label={WORDS.description()} field={fields.description} />
      </>
    ),
  });
}

/** The one step that a case can take; none once it is closed. */
function advanceCase({ caseId, status }: HelpdeskCase): Action | undefined {
  // Takes the status that follows the current one in the list. With statuses a, b, c, a case at b
  // is offered c, while at c the index runs past the end and next is undefined, so no action
  // results. Reordering the list would change which step each case is offered.
  const next = caseStatuses.values[caseStatuses.values.indexOf(status) + 1];
  return (
    next && {
      label: `→ ${caseStatuses.label(next)}`,
      // Runs without a confirm question, unlike an action that passes one to runRequest.
      run: () =>
        runRequest({
          // The target status is fixed when the row is drawn, so the request sends exactly the
          // step its label names.
          request: () =>
            hrData.call('POST /hr-payroll/cases/:caseId/status', { params: { caseId }, body: { status: next } }),
          success: lang('Case updated', 'Suala limesasishwa'),
        }),
    }
  );
}

export function View() {
  useFresh(cases);
  // One text serves both an empty list and a filter that matches nothing.
  const none = lang('No cases', 'Hakuna masuala');
  return (
    <Screen
      id="tab-helpdesk"
      title={lang('Helpdesk', 'Dawati la Msaada')}
      mainAction={{ label: lang('New Case', 'Suala Jipya'), run: () => void openCaseDialog() }}
    >
      <RecordList<HelpdeskCase>
        source={cases}
        rowKey={(record) => record.caseId}
        filters={[byStatus('caseFilter', caseStatuses.options())]}
        empty={none}
        noMatch={none}
        columns={[
          textColumn(lang('Case', 'Suala'), (record) => record.caseNumber, { nowrap: true }),
          textColumn(WORDS.employee(), distinctName),
          textColumn(lang('Subject', 'Mada'), (record) => record.subject, {
            strong: true,
            phone: 'title',
            // Supplies the case description as the detail of the subject column, so it needs no
            // column of its own.
            detail: (record) => record.description,
          }),
          textColumn(WORDS.category(), (record) => categories.label(record.category)),
          badgeColumn(lang('Priority', 'Kipaumbele'), (record) => priorities.look(record.priority)),
          badgeColumn(WORDS.status(), (record) => caseStatuses.look(record.status)),
        ]}
        rowActions={(record) => [advanceCase(record)]}
      />
    </Screen>
  );
}
