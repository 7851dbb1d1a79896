/*
 * Holds three actions on an existing project: freezing its baseline, checking it for handover and
 * saving it as a template. The first and last open a form dialog that sends the request itself and
 * words its own success and failure. The handover check works the other way round: it asks the
 * server first and opens a dialog only when there is an answer to show. All three take the project
 * from the caller and keep no state between calls.
 */
import type { HandoverCheck, Project } from '#contract/teamwork/project.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { FormNote, given, refusedAs } from '../project-forms.tsx';

/**
 * Caps the list in the handover dialog, not the counts above it: with 45 blockers, 30 rows are
 * drawn while the notice still gives the full numbers from the check.
 */
const MOST_BLOCKERS = 30;

const blockerKinds = vocabulary({ snag: ['Snag', 'Kasoro'], task: ['Task', 'Kazi'], claim: ['Claim', 'Dai'] });

/**
 * Returns as soon as the dialog is asked for; `void` marks that its promise is deliberately not
 * awaited, so a caller can't tell from the return whether anything was frozen.
 */
export function freezeBaseline(project: Project): void {
  void openFormDialog({
    title: lang('Freeze baseline', 'Funga mpango wa awali'),
    description: lang(
      'Freezing records today’s dates as the plan that every later date is measured against. Without a baseline, slippage has nothing to be measured from.',
      'Kufunga huhifadhi tarehe za leo kama mpango wa kupimia tarehe zote za baadaye. Bila huo, ucheleweshaji haupimiki.',
    ),
    columns: 1,
    submitLabel: lang('Freeze', 'Funga'),
    initial: { overwrite: false },
    // The form's values are the request body as they stand, here just `overwrite`. A field added
    // to `initial` would therefore be sent too.
    submit: (body) => companyData.call('POST /teamwork/projects/:projectId/baseline', { params: project, body }),
    // The counts default to 0, so a reply that omits one still reads as a sentence, such as
    // 'Baseline frozen on 12 task(s); 0 skipped.'
    success: ({ frozen = 0, skipped = 0 }) =>
      lang(
        `Baseline frozen on ${frozen} task(s); ${skipped} skipped.`,
        `Mpango umefungwa kwa kazi ${frozen}; ${skipped} zimerukwa.`,
      ),
    failure: refusedAs(lang('Could not freeze the baseline', 'Imeshindwa kufunga mpango')),
    body: ({ fields }) => (
      <CheckboxField
        id="pmBaselineOverwrite"
        field={fields.overwrite}
        label={lang('Overwrite an existing baseline', 'Badilisha mpango uliofungwa tayari')}
        hint={lang(
          'This erases the record of how late the job already was, the very figure a baseline exists to keep.',
          'Hili hufuta kumbukumbu ya jinsi kazi ilivyokuwa imeshachelewa.',
        )}
      />
    ),
  });
}

/**
 * Whether the project is ready is taken from the server's `ready` and not worked out from the
 * counts here. The blockers card is left out altogether when the list is empty.
 */
function HandoverDialog({ check }: { check: HandoverCheck }) {
  const { ready, openSnagCount: snags, openTaskCount: tasks, uncertifiedClaimCount: claims, blockers } = check;
  return (
    <Dialog
      title={lang('Handover check', 'Ukaguzi wa makabidhiano')}
      footer={<CancelButton>{WORDS.close()}</CancelButton>}
    >
      <Stack>
        <Notice
          tone={ready ? 'success' : 'warning'}
          title={
            ready
              ? lang('Ready for handover.', 'Uko tayari kukabidhiwa.')
              : lang('Not ready for handover.', 'Hauko tayari kukabidhiwa.')
          }
        >
          {lang(
            `${snags} open snag(s) · ${tasks} open task(s) · ${claims} uncertified claim(s)`,
            `Kasoro ${snags} wazi · kazi ${tasks} wazi · madai ${claims} hayajathibitishwa`,
          )}
        </Notice>
        {blockers.length > 0 && (
          <Card title={lang('Blockers', 'Vikwazo')}>
            <ItemList>
              {blockers.slice(0, MOST_BLOCKERS).map(({ kind, description }) => (
                <Item title={description} detail={blockerKinds.label(kind)} />
              ))}
            </ItemList>
          </Card>
        )}
      </Stack>
    </Dialog>
  );
}

/**
 * There are three ways out: no result ends it silently, a good result opens the dialog, and a
 * failed one becomes an error toast. The dialog isn't awaited, so the promise settles without
 * waiting for it to be closed.
 */
export async function handoverCheck(project: Project): Promise<void> {
  const result = await forDialog(
    companyData.call('GET /teamwork/projects/:projectId/handover-check', { params: project }),
  );
  // This test must come before `result.ok`, since `forDialog` can give back nothing and reading a
  // property of that would throw.
  if (!result) return;
  if (result.ok) void openDialog(() => <HandoverDialog check={result.data} />);
  else toast(failureText(result, refusedAs(lang('Could not run the check', 'Imeshindwa kukagua'))), 'error');
}

/**
 * Only the project's id is sent, as `fromProjectId`, with the new name and description. The
 * content to copy is thus left to the server and is not gathered from what the page has loaded.
 */
export function saveAsTemplate({ projectId }: Project): void {
  void openFormDialog({
    title: lang('Save as template', 'Hifadhi kama kiolezo'),
    columns: 1,
    initial: { name: '', description: '' },
    // The name is required by its field below, while the description is optional and goes through
    // `given` first.
    submit: ({ name, description }) =>
      companyData.call('POST /teamwork/templates', {
        body: { name, fromProjectId: projectId, description: given(description) },
      }),
    success: lang(
      'Template saved. Pick it when you create the next project.',
      'Kiolezo kimehifadhiwa. Kichague ukiunda mradi unaofuata.',
    ),
    failure: refusedAs(lang('Could not save the template', 'Imeshindwa kuhifadhi kiolezo')),
    body: ({ fields }) => (
      <>
        <TextField
          id="pmtplName"
          field={fields.name}
          label={WORDS.name()}
          required={lang('A template needs a name.', 'Kiolezo kinahitaji jina.')}
          maxLength={300}
          autoFocus
        />
        <TextAreaField id="pmtplDesc" field={fields.description} label={WORDS.description()} rows={2} />
        <FormNote>
          {lang(
            'It captures the task tree, the dependencies, the bill of quantities with its rates and the budget lines. Actual cost and certified quantities are left out: next year’s job must not inherit last year’s spend as if it were a plan.',
            'Kinabeba kazi na utegemeano wake, orodha ya kazi na bei, na bajeti. Gharama halisi na kiasi kilichothibitishwa havibebwi: kazi ya mwakani isirithi matumizi ya mwaka jana kama mpango.',
          )}
        </FormNote>
      </>
    ),
  });
}
