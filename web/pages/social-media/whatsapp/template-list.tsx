/*
 * Shows one number's WhatsApp templates with the saved drafts below, and runs the actions on both.
 * View settles which number is in use, loads its templates once and passes the number down, so the
 * list, the drafts and the toolbar act on the same one. Picking another number writes wantedLine,
 * which makes View draw again with that number's templates. Drafts belong to no number and can be
 * prepared before any is connected.
 */
import { signal } from '@preact/signals';
import { Plus, RefreshCw } from 'lucide-preact';
import type { TemplateDraft } from '#contract/social-media/template-payload.ts';
import { describeTemplate, type WhatsAppTemplate } from '#contract/social-media/whatsapp-template.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { smOpenConnectProfileModal } from '../frame/openers.ts';
import { confirmedBy, connections, socialData } from '../social-data.ts';
import { failedTo, lineOrFirst, lines, useLineTemplates } from './lines.ts';
import { openTestSend, openWhatsAppCompose } from './send-message.tsx';
import {
  openTemplateEditor,
  reviewStatuses,
  submittedAs,
  templateCategories,
  templateLanguages,
} from './template-editor.tsx';

const drafts = socialData.list('GET /social-media/whatsapp/template-drafts', 'drafts?');
/**
 * The number picked in the filter, empty until one is picked. It holds the wish only: View passes
 * it through lineOrFirst, so a number no longer connected does no harm. Living outside the
 * component, the choice survives leaving the screen and coming back.
 */
const wantedLine = signal('');

/**
 * The request identifies the template by number and name; the language of the row is not part of
 * it.
 */
function deleteTemplate(phoneNumberId: string, name: string) {
  const message = lang(
    `Delete template “${name}”? This removes it from your WhatsApp Business Account.`,
    `Futa kiolezo “${name}”? Kitaondolewa kwenye akaunti yako ya WhatsApp Business.`,
  );
  return runRequest({
    confirm: { message, danger: true },
    // Given as a function, so nothing is sent before the user has confirmed.
    request: () =>
      confirmedBy(
        'ok',
        socialData.call('DELETE /social-media/whatsapp/templates', { bare: true, query: { phoneNumberId, name } }),
      ),
    success: lang('Template deleted', 'Kiolezo kimefutwa'),
    failure: failedTo(
      lang('could not delete', 'hakikufutwa'),
      lang('Network error deleting template', 'Hitilafu ya mtandao wakati wa kufuta kiolezo'),
    ),
  });
}

/**
 * A draft is found by its id alone, so this works without a connected number.
 */
function deleteDraft({ draftId }: TemplateDraft) {
  return runRequest({
    confirm: { message: lang('Delete this draft?', 'Futa rasimu hii?'), danger: true },
    request: () =>
      confirmedBy('ok', socialData.call('DELETE /social-media/whatsapp/template-drafts', { query: { draftId } })),
    success: lang('Draft deleted', 'Rasimu imefutwa'),
    failure: lang('Could not delete draft', 'Imeshindwa kufuta rasimu'),
  });
}

/**
 * Sends just the draft's id and the number, not its content, so what gets submitted is the draft
 * as last saved.
 */
function submitDraft(phoneNumberId: string, { draftId }: TemplateDraft): unknown {
  // Stops before the confirmation, since without a number there is nowhere to submit to.
  if (!phoneNumberId)
    return toast(
      lang(
        'Select a WhatsApp number above to submit this draft',
        'Chagua namba ya WhatsApp hapo juu ili kuwasilisha rasimu hii',
      ),
      'error',
    );
  return runRequest({
    confirm: lang('Submit this draft to Meta for approval?', 'Wasilisha rasimu hii kwa Meta iidhinishwe?'),
    request: () =>
      confirmedBy(
        'ok',
        socialData.call('POST /social-media/whatsapp/template-drafts/submit', { body: { draftId, phoneNumberId } }),
      ),
    // submittedAs copes with an answer that names no status: it reads “Pending review”, while
    // “approved” in any case reads “Approved”.
    success: ({ status }) => lang('Submitted — status: ', 'Imewasilishwa — hali: ') + submittedAs(status),
    failure: failedTo(
      lang('could not submit', 'haikuwasilishwa'),
      lang('Network error submitting draft', 'Hitilafu ya mtandao wakati wa kuwasilisha rasimu'),
    ),
  });
}

/**
 * Takes the loaded templates from View instead of loading them itself, because View needs the same
 * answer for the sandbox link.
 */
function Templates({ line, loaded }: { line: string; loaded: ReturnType<typeof useLineTemplates> }) {
  // Without a number the list would merely be empty, so a notice leads to connecting one instead.
  if (!line) {
    return (
      <Notice
        actions={
          <Button size="small" onClick={smOpenConnectProfileModal}>
            {lang('Connect', 'Unganisha')}
          </Button>
        }
      >
        {lang(
          'Connect a WhatsApp Business number first (Overview → Connect) to submit and manage live templates. You can still prepare Drafts below.',
          'Unganisha namba ya WhatsApp Business kwanza (Muhtasari → Unganisha) ili kuwasilisha na kusimamia violezo. Bado unaweza kuandaa rasimu hapa chini.',
        )}
      </Notice>
    );
  }
  // Rows are keyed by name and language, as the same name may be listed once per language.
  return (
    <RecordList<WhatsAppTemplate>
      id="smTplList"
      source={partOf(loaded, ({ templates }) => templates)}
      rowKey={({ name, language }) => `${name} ${language}`}
      pageSize={10}
      controls={
        <FilterSelect
          id="smTplConn"
          label={lang('WhatsApp number', 'Namba ya WhatsApp')}
          options={lines.value}
          value={line}
          onChange={(next) => (wantedLine.value = next)}
        />
      }
      columns={[
        textColumn(WORDS.name(), ({ name }) => name, {
          strong: true,
          // The first 90 characters of the body are enough to tell templates apart in a row.
          detail: (template) => describeTemplate(template).bodyText.slice(0, 90),
        }),
        textColumn(WORDS.category(), ({ category }) => templateCategories.label(category?.toUpperCase())),
        textColumn(lang('Language', 'Lugha'), ({ language }) => templateLanguages.label(language)),
        badgeColumn(WORDS.status(), ({ status }) => reviewStatuses.look(status?.toUpperCase() || 'UNKNOWN')),
      ]}
      rowActions={(template) => [
        template.status?.toUpperCase() === 'APPROVED' && {
          label: lang('Send test', 'Tuma jaribio'),
          // Offered on approved templates only. The row is turned into the shape the dialog works
          // with, and goes out from the number whose list is shown.
          run: () => openTestSend(line, describeTemplate(template)),
        },
        { label: WORDS.delete(), danger: true, run: () => deleteTemplate(line, template.name) },
      ]}
      empty={lang('No templates on this number yet.', 'Namba hii bado haina violezo.')}
    />
  );
}

/**
 * The line may be empty here. Editing and deleting still work then, while submitting answers with
 * a message asking for a number.
 */
function Drafts({ line }: { line: string }) {
  return (
    <RecordList<TemplateDraft>
      id="smTplDrafts"
      search={false}
      paged={false}
      heading={lang('Drafts', 'Rasimu')}
      source={drafts}
      rowKey={({ draftId }) => draftId}
      columns={[
        textColumn(WORDS.name(), ({ payload }) => payload.name, {
          strong: true,
          // A draft may be saved before it has a body, so the text can be absent.
          detail: ({ payload }) => payload.bodyText?.slice(0, 90),
        }),
        textColumn(WORDS.category(), ({ payload }) => templateCategories.label(payload.category)),
        textColumn(lang('Language', 'Lugha'), ({ payload }) => templateLanguages.label(payload.language)),
      ]}
      rowActions={(draft) => [
        { label: WORDS.edit(), run: () => openTemplateEditor(line, draft) },
        { label: lang('Submit', 'Wasilisha'), run: () => submitDraft(line, draft) },
        { label: WORDS.delete(), danger: true, run: () => deleteDraft(draft) },
      ]}
      empty={lang('No drafts.', 'Hakuna rasimu.')}
      emptyAction={false}
    />
  );
}

export function View() {
  // Reading the signal here is what makes View draw again when the filter changes.
  const line = lineOrFirst(wantedLine.value);
  // Called even when the line is empty, since hooks must run in the same order on each draw; the
  // answer is then an empty list.
  const loaded = useLineTemplates(line);
  // Undefined until the templates have loaded, and the sandbox action is left out for as long as
  // it is.
  const sandboxUrl = loaded.data?.sandboxUrl;
  // The templates wait for the connections to load, since the number comes from them. The drafts
  // stand outside that wait, so they do not depend on it.
  return (
    <Screen
      id="tab-templates"
      title={lang('WhatsApp templates', 'Violezo vya WhatsApp')}
      description={lang(
        'Only a template that Meta has approved can open a conversation.',
        'Kiolezo kilichoidhinishwa na Meta pekee ndicho huanzisha mazungumzo.',
      )}
      mainAction={{ label: lang('New template', 'Kiolezo kipya'), icon: Plus, run: () => openTemplateEditor(line) }}
      moreActions={[
        {
          label: lang('Refresh', 'Onyesha upya'),
          icon: RefreshCw,
          // Announces the path that the template and draft addresses have in common, instead of
          // reloading one resource by hand.
          run: () => announceChanges('/social-media/whatsapp'),
        },
        !!line && { label: lang('New message', 'Ujumbe mpya'), run: openWhatsAppCompose },
        !!sandboxUrl && { label: lang('Sandbox: review', 'Majaribio: kagua'), run: () => openExternal(sandboxUrl) },
      ]}
    >
      <Loaded resource={connections()}>{() => <Templates line={line} loaded={loaded} />}</Loaded>
      <Drafts line={line} />
    </Screen>
  );
}
