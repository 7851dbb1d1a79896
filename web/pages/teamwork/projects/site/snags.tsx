/*
 * Raises, lists and closes the snags of one project. `ProjectScreen` supplies the project to the
 * `Snags` table, and the main button opens `newSnagModal`. A snag that is still open can be closed
 * from its row through `closeSnag`, which asks for confirmation. Both functions are exported, so
 * they take all they need as arguments and share no state with the table.
 */
import { isOpenSnag, type Snag, type SnagInput } from '#contract/teamwork/project-site.ts';
import type { Project } from '#contract/teamwork/project.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { toOptions } from '#ui/form/options/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { teammateOptions } from '../../tasks/team.ts';
import { may } from '../project-data.ts';
import { given, refusedAs } from '../project-forms.tsx';
import { ProjectScreen } from '../project-screen.tsx';
import { TITLES } from '../project-sections.ts';
import { decisions, PROJECT_WORDS } from '../project-terms.ts';

/**
 * One vocabulary serves the form's choices and the table's badges. The third word is the badge's
 * tone, rising from neutral to danger with the severity.
 */
const severities = vocabulary<Snag['severity']>({
  low: ['Low', 'Ndogo', 'neutral'],
  medium: ['Medium', 'Wastani', 'info'],
  high: ['High', 'Kubwa', 'warning'],
  critical: ['Critical', 'Hatari', 'danger'],
});

const snagsLabel = () => lang('Snags', 'Kasoro');
const locationLabel = () => lang('Location', 'Mahali');
const severityLabel = () => lang('Severity', 'Uzito');

/**
 * `Required` forces a starting value for each field, also those that are optional in `SnagInput`;
 * a blank text stands for "not filled in". Severity starts at medium, so a snag can be raised with
 * a description alone.
 */
export function newSnagModal(project: Project): void {
  void openFormDialog<Required<SnagInput>, unknown>({
    title: snagsLabel(),
    initial: { description: '', severity: 'medium', location: '', assignedToName: '', dueDate: '' },
    // The three optional fields are named so that each can pass through `given`, while description
    // and severity travel untouched in `required`. A further optional field has to be named here
    // too, otherwise its blank value would be sent as typed.
    submit: ({ location, assignedToName, dueDate, ...required }) =>
      companyData.call('POST /teamwork/projects/:projectId/snags', {
        params: project,
        body: {
          ...required,
          location: given(location),
          assignedToName: given(assignedToName),
          dueDate: given(dueDate),
        },
      }),
    success: lang('Snag raised.', 'Kasoro imeripotiwa.'),
    failure: refusedAs(lang('Could not raise the snag', 'Imeshindwa kuripoti kasoro')),
    // The assignee choices are built from teammates' labels and not from their ids, because a snag
    // records its assignee by name.
    body: ({ fields }) => (
      <>
        <TextAreaField
          id="pmsDesc"
          field={fields.description}
          label={WORDS.description()}
          required={lang('A snag needs a description.', 'Kasoro inahitaji maelezo.')}
          rows={3}
          wide
          autoFocus
        />
        <TextField
          id="pmsLocation"
          field={fields.location}
          label={locationLabel()}
          placeholder={lang('e.g. Pole 42, span 3', 'mf. Nguzo 42, sehemu 3')}
          maxLength={400}
        />
        <SelectField id="pmsSeverity" field={fields.severity} label={severityLabel()} options={severities.options()} />
        <SuggestField
          id="pmsAssignee"
          field={fields.assignedToName}
          label={lang('Assign to', 'Mpe')}
          options={toOptions(teammateOptions().map(({ label }) => label))}
        />
        <DateField id="pmsDue" field={fields.dueDate} label={PROJECT_WORDS.due()} />
      </>
    ),
  });
}

/**
 * Needs only the id, so a caller that holds a shorter record than a full `Snag` can use it as
 * well. The returned value is whatever `runRequest` gives, which lets the caller wait for the
 * outcome.
 */
export function closeSnag(snag: Pick<Snag, 'snagId'>) {
  return runRequest({
    confirm: lang('Close this snag as fixed?', 'Funga kasoro hii? Itahesabiwa kuwa imerekebishwa.'),
    // Wrapped in a function so that building the arguments does not already send the request; the
    // question above comes first.
    request: () => companyData.call('POST /teamwork/snags/:snagId/close', { params: snag }),
    success: lang('Snag closed.', 'Kasoro imefungwa.'),
  });
}

function Snags({ project: { projectId } }: { project: Project }) {
  // Passes the project's id alone, the one value that the path asks for.
  const snags = companyData.useList('GET /teamwork/projects/:projectId/snags', 'snags', { params: { projectId } });
  // Stays undefined until the list has arrived, and the count is shown only once there is data, so
  // a list still loading is not mistaken for one with 0 open snags. With five snags, two of them
  // no longer open, the text says 3. The same `isOpenSnag` test decides which rows offer closing,
  // so the figure and the buttons agree.
  const open = snags.data?.filter(isOpenSnag).length;
  return (
    <RecordList<Snag>
      source={snags}
      rowKey={(snag) => snag.snagId}
      actions={snags.data && <Text strong>{lang(`${open} Open snags`, `Kasoro ${open} ziko wazi`)}</Text>}
      empty={lang('No snags recorded.', 'Hakuna kasoro zilizorekodiwa.')}
      failed={lang('The snag list could not be loaded.', 'Orodha ya kasoro haikupakiwa.')}
      rowActions={(snag) => [
        isOpenSnag(snag) && may('recordMeasurement') && { label: WORDS.close(), run: () => closeSnag(snag) },
      ]}
      columns={[
        textColumn(lang('Ref', 'Namba'), (snag) => snag.reference, { nowrap: true, phone: 'hidden' }),
        textColumn(WORDS.description(), (snag) => snag.description, { phone: 'title' }),
        textColumn(locationLabel(), (snag) => snag.location),
        badgeColumn(severityLabel(), (snag) => severities.look(snag.severity)),
        badgeColumn(WORDS.status(), (snag) => decisions.look(snag.status)),
        textColumn(lang('Assigned', 'Mhusika'), (snag) => snag.assignedToName),
        dateColumn(PROJECT_WORDS.due(), (snag) => snag.dueDate),
      ]}
    />
  );
}

/**
 * The right checked for raising a snag is also the one `Snags` checks for closing it.
 */
export function View() {
  return (
    <ProjectScreen
      title={TITLES.snags()}
      mainAction={may('recordMeasurement') && { label: snagsLabel(), run: newSnagModal }}
      Body={Snags}
    />
  );
}
