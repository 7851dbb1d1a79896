/*
 * Runs the dialog that creates an omnichannel campaign from one brief, or edits a listed draft.
 * openOmniWizard first gathers the accounts that can advertise and, for an edit, the stored draft,
 * and then shows the wizard. All steps write into one form, so each step component reads and sets
 * shared values instead of keeping its own. Changes that touch several values at once go through
 * the with... helpers, which take the current values and return the next ones. A successful save
 * closes the dialog with its result, and the drawer for the saved campaign opens from that.
 */
import { useSignal } from '@preact/signals';
import { Sparkles } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { accountName, type AdAccount, canAdvertise, platformLabel, PLATFORMS } from '#contract/ads-manager/account.ts';
import { FORMAT_CATALOG, type Omni } from '#contract/ads-manager/omni.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field } from '#ui/form/field.ts';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { FormMessage } from '#ui/form/form.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { mayClose } from '#ui/form/save-hold.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { type FormState, useForm } from '#ui/form/use-form.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, useCloseGuard, forDialog } from '#ui/overlay/open-dialog.tsx';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Stepper } from '#ui/screen/stepper.tsx';
import { accounts, adsData } from '../ads-data.ts';
import { budgetTypes, goals } from '../create/draft/goals.ts';
import { besideAccount, clientNameOf } from '../frame/account-options.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import type { AiOutput } from '../frame/ai-output.tsx';
import { answerOf, savedText } from '../frame/failures.ts';
import { PlatformMark } from '../frame/marks.tsx';
import { FormPart, TickChip, TickChips, toggled } from '../frame/tick-chips.tsx';
import { idsOf, mediaLibrary, uploadMedia } from '../media/media-library.ts';
import { LibraryTile, TileGrid, UploadZone } from '../media/media-tiles.tsx';
import { buildBlueprint, researchKeywords, writeCopy } from './ai-builder.tsx';
import {
  type Creator,
  creatorPayload,
  firstValues,
  saveCreator,
  withAccount,
  withMedia,
  withPlatform,
  type WizardOptions,
} from './creator.ts';
import { handedBrief } from './handed-brief.ts';
import { LocationsField } from './locations-field.tsx';
import { openOmniDrawer } from './omni-drawer.tsx';
import { nothingYet } from './omni-words.tsx';

/**
 * The steps get only this part of the form, so they can read and change values but cannot submit;
 * saving stays with the wizard.
 */
type CreatorForm = Pick<FormState<Creator>, 'fields' | 'values' | 'set'>;

const needPlatform = () => lang('Select at least one platform above.', 'Chagua angalau jukwaa moja hapo juu.');
const needBrief = () => lang('Describe what you are advertising first', 'Eleza unachotangaza kwanza');

/**
 * Pictures reach the field in two ways: uploads are appended to it here, while a click on a tile
 * hands the complete new selection to onChoose and leaves the change to the caller.
 */
function CreatorMedia({ field, onChoose }: { field: Field<string[]>; onChoose: (mediaIds: string[]) => void }) {
  async function upload(files: File[]) {
    const added = await uploadMedia(files);
    // The field is read again after the upload has finished, so choices made meanwhile are kept.
    // With "a" chosen during the upload and "b" uploaded, the result is "a" followed by "b".
    field.value = [...field.value, ...idsOf(added)];
  }

  // The listener sits on the document, so a paste works wherever the focus is while this part is
  // shown. The cleanup must remove the very same function, or pasted files would be uploaded more
  // than once after the part is shown again.
  useEffect(() => {
    function uploadPasted(event: ClipboardEvent) {
      const files = [...(event.clipboardData?.files ?? [])];
      // A paste without files is left to the browser, so that text can still be pasted into the
      // brief. The default is prevented only once there are files to upload.
      if (files.length === 0) return;
      event.preventDefault();
      void upload(files);
    }
    document.addEventListener('paste', uploadPasted);
    return () => document.removeEventListener('paste', uploadPasted);
  }, [field]);

  return (
    <FormPart title={lang('Pictures and videos', 'Picha na video')}>
      <UploadZone
        title={lang(
          'Upload — click, drop files here, or paste (Ctrl+V)',
          'Pakia — bonyeza, dondosha faili hapa, au bandika (Ctrl+V)',
        )}
        onFiles={upload}
      />
      <Loaded resource={mediaLibrary()}>
        {(library) => (
          <>
            <TileGrid small>
              {library.map((media) => (
                <LibraryTile
                  key={media.mediaId}
                  media={media}
                  deletable
                  chosen={field.value.includes(media.mediaId)}
                  onClick={() => onChoose(toggled(field.value, media.mediaId))}
                />
              ))}
            </TileGrid>
            {library.length === 0 && <Text tone="neutral">{nothingYet()}</Text>}
          </>
        )}
      </Loaded>
    </FormPart>
  );
}

function BasicsStep({ form: { fields } }: { form: CreatorForm }) {
  return (
    <>
      <FormGrid>
        <TextField
          label={lang('Company / campaign name', 'Jina la kampuni au kampeni')}
          maxLength={120}
          field={fields.name}
        />
        <SelectField label={lang('Objective', 'Lengo')} options={goals.options()} field={fields.objective} />
        <MoneyField label={lang('Budget', 'Bajeti')} currency="TZS" field={fields.budgetTzs} />
        <SelectField
          label={lang('Budget period', 'Kipindi cha bajeti')}
          options={budgetTypes.options()}
          field={fields.budgetType}
        />
      </FormGrid>
      <LocationsField field={fields.chips} />
    </>
  );
}

/**
 * An edit shows the brief alone. The own ad text, the language of the ads and the media are asked
 * for only when the campaign is new.
 */
function BriefStep({ form, usable, isNew }: { form: CreatorForm; usable: AdAccount[]; isNew: boolean }) {
  const { fields } = form;
  // Each language is named in itself, so these labels do not pass through lang and stay the same
  // in both interface languages.
  const languages = [
    { value: 'sw', label: 'Kiswahili' },
    { value: 'en', label: 'English' },
  ];
  return (
    <>
      <TextAreaField
        label={lang('Brief', 'Maelezo')}
        placeholder={lang('What do you sell, to whom, and why now?', 'Unauza nini, kwa nani, na kwa nini sasa?')}
        maxLength={4000}
        field={fields.brief}
      />
      {isNew && (
        <>
          <FormGrid>
            <TextAreaField
              wide={false}
              rows={2}
              label={lang('Your own ad text (optional)', 'Maandishi yako ya tangazo (si lazima)')}
              field={fields.copyText}
            />
            <SelectField
              label={lang('Language of the ads', 'Lugha ya matangazo')}
              options={languages}
              field={fields.language}
            />
          </FormGrid>
          <CreatorMedia
            field={fields.mediaIds}
            onChoose={(mediaIds) => form.set(withMedia(form.values, usable, mediaIds))}
          />
        </>
      )}
    </>
  );
}

/**
 * The chosen account is held per platform in accountIds, so each block shows its own choice and an
 * empty string when there is none yet. A platform without usable accounts gets a note in place of
 * the select, but its formats can still be ticked. The list of formats is empty for a platform
 * that FORMAT_CATALOG does not know.
 */
function PlatformBlock({ form, platform, usable }: { form: CreatorForm; platform: string; usable: AdAccount[] }) {
  const { accountIds } = form.values;
  // The currency and the client name join the account name in the label, which helps to tell
  // accounts with similar names apart. An account without a currency is shown with USD.
  const options = usable
    .filter((account) => account.platform === platform)
    .map((account) => ({
      value: account.adAccountId,
      label: dotted(accountName(account), account.currency ?? 'USD', clientNameOf(account)),
    }));
  return (
    <Stack gap="small" class="ads-panel">
      <Row>
        <PlatformMark platform={platform} />
        <strong>{platformLabel(platform)}</strong>
      </Row>
      {options.length > 0 ? (
        <SelectField
          label={ADS_WORDS.account()}
          options={options}
          value={accountIds[platform] ?? ''}
          onChange={(id) => form.set(withAccount(form.values, usable, id))}
        />
      ) : (
        <Text tone="neutral">{ADS_WORDS.noAccount()}</Text>
      )}
      <CheckboxGroupField
        label={lang('Formats (optional)', 'Miundo (si lazima)')}
        options={(FORMAT_CATALOG[platform] ?? []).map(({ key, label }) => ({ value: key, label }))}
        field={form.fields.formats}
      />
    </Stack>
  );
}

/**
 * The blocks are filtered from PLATFORMS and not taken from the chosen list, so they keep the
 * order of the chips above, whatever order the member ticked them in.
 */
function PlatformsStep({ form, usable }: { form: CreatorForm; usable: AdAccount[] }) {
  const { platforms } = form.values;
  return (
    <>
      <TickChips label={lang('Platforms', 'Majukwaa')}>
        {PLATFORMS.map((platform) => (
          <TickChip
            key={platform}
            platform={platform}
            title={platformLabel(platform)}
            chosen={platforms.includes(platform)}
            onClick={() => form.set(withPlatform(form.values, usable, platform))}
          />
        ))}
      </TickChips>
      {platforms.length === 0 && <Text tone="neutral">{needPlatform()}</Text>}
      {PLATFORMS.filter((platform) => platforms.includes(platform)).map((platform) => (
        <PlatformBlock key={platform} form={form} platform={platform} usable={usable} />
      ))}
    </>
  );
}

/**
 * The answer is written into a signal that the wizard owns. It therefore survives going back a
 * step, which unmounts this part, and is shown again on return. The payload is built from the form
 * values at the moment of the click, so unsaved changes count.
 */
function AiActions({ form, output }: { form: CreatorForm; output: AiOutput }) {
  const actions = [
    { label: lang('Research keywords', 'Tafiti maneno makuu'), run: researchKeywords },
    { label: lang('Write copy', 'Andika maandishi'), run: writeCopy },
    { label: lang('Build a blueprint', 'Andaa mpango'), run: buildBlueprint },
  ];
  return (
    <FormPart title={lang('Or ask AI about one platform', 'Au uliza AI kuhusu jukwaa moja')}>
      <Row>
        {actions.map(({ label, run }) => (
          <Button key={label} size="small" icon={Sparkles} onClick={() => run(output, creatorPayload(form.values))}>
            {label}
          </Button>
        ))}
      </Row>
      {output.value}
    </FormPart>
  );
}

/**
 * Keeps the result wrapper and narrows a successful reply to its campaign. Both the opening of an
 * edit and the form's record of the stored draft read through this.
 */
const readDraft = async (omniId: string) =>
  mapResult(await adsData.call('GET /ads-manager/omni/:omniId/detail', { params: { omniId } }), ({ omni }) => omni);

/** A colleague may have changed the draft since it was listed. */
async function currentDraft(listed: Omni): Promise<Omni | undefined> {
  const draft = await answerOf(readDraft(listed.omniId));
  // Fields of the fresh draft win over the listed ones, and fields that the detail reply lacks
  // stay as listed. If the list said "A" and the draft now says "B", the wizard starts with "B".
  // No draft gives undefined, which stops the opening.
  return draft && { ...listed, ...draft };
}

function Wizard({
  options,
  usable,
  onSaved,
}: {
  options: WizardOptions;
  usable: AdAccount[];
  onSaved: (saved: { omniId?: string }) => void;
}) {
  const { edited } = options;
  const step = useSignal(0);
  const output: AiOutput = useSignal();
  // The first values and those of a stored draft come from the same firstValues, so the form
  // compares like with like when the draft is read again. The edited record also goes to
  // saveCreator, as it is what tells an edit from a new campaign.
  const form = useForm({
    initial: firstValues(options, usable),
    record: editedRecord(readDraft, 'omniId', edited, (stored) => firstValues({ edited: stored }, usable)),
    submit: (values) => saveCreator(values, edited),
    onSaved,
  });
  // Closing in the middle of a save would hide the drafts that it makes.
  useCloseGuard(() => mayClose(form));
  useUnsavedGuard(() => form.dirty.value);
  // An edit has two steps and a new campaign three, so the last index is 1 or 2. The platform step
  // and its AI actions stand at index 2 and are therefore never reached in an edit.
  const steps = [ADS_WORDS.campaign(), lang('Brief', 'Maelezo'), ...(edited ? [] : [lang('Platforms', 'Majukwaa')])];
  const isLast = step.value === steps.length - 1;

  // Handles both Next and the final save, so the checks run again at every step. The name is
  // needed from the first step and the brief from the second; text made of spaces counts as
  // missing. Going back runs no checks.
  function goOn() {
    const { name, brief, platforms } = form.values;
    if (!name.trim())
      return toast(lang('Enter the company / campaign name first', 'Weka jina la kampuni au kampeni kwanza'), 'error');
    if (step.value > 0 && !brief.trim()) return toast(needBrief(), 'error');
    // Without any, the server takes every platform, and on each the first account, whosever it is.
    const isForSeveral = besideAccount(usable, usable[0]?.adAccountId).length < usable.length;
    // Leaving the platforms empty is stopped only if some usable account falls outside the group
    // of the first one. With three accounts of which besideAccount returns two, 2 < 3 holds and a
    // platform must be chosen. With no usable accounts, 0 < 0 is false and the form goes on to
    // submit.
    if (step.value === 2 && platforms.length === 0 && isForSeveral) return toast(needPlatform(), 'error');
    return isLast ? form.submit() : (step.value += 1);
  }

  const saveLabel = edited ? WORDS.save() : lang('Build drafts', 'Unda rasimu');
  const footer = (
    <>
      {step.value > 0 && (
        <Button variant="ghost" onClick={() => (step.value -= 1)}>
          {WORDS.back()}
        </Button>
      )}
      <Button variant="primary" onClick={goOn}>
        {isLast ? saveLabel : lang('Next', 'Endelea')}
      </Button>
    </>
  );
  // Only the current step is mounted. Typed values live in the form above, so moving between steps
  // does not lose them.
  return (
    <Dialog size="large" title={edited?.name ?? lang('New campaign', 'Kampeni mpya')} footer={footer}>
      <Stack gap="large">
        <Stepper steps={steps} current={step.value} />
        <FormMessage form={form} />
        {step.value === 0 && <BasicsStep form={form} />}
        {step.value === 1 && <BriefStep form={form} usable={usable} isNew={!edited} />}
        {step.value === 2 && <PlatformsStep form={form} usable={usable} />}
        {step.value === 2 && <AiActions form={form} output={output} />}
      </Stack>
    </Dialog>
  );
}

/**
 * The list calls this for new campaigns and for edits. The promise ends without opening anything
 * when the accounts or the requested draft cannot be had, and it stays pending while the dialog is
 * open.
 */
export async function openOmniWizard(listed?: Omni) {
  const usable = (await forDialog(answerOf(accounts().load())))?.filter(canAdvertise);
  // The draft is read only after the accounts have arrived, because without them the wizard would
  // not open anyway.
  const edited = usable && listed && (await forDialog(currentDraft(listed)));
  // An empty list of accounts passes this check, since an empty array is truthy, and the wizard
  // then shows the no-account note for each platform. A failed read of the draft must stop here,
  // or the edit would turn into a new campaign.
  if (!usable || (listed && !edited)) return;
  const options: WizardOptions = edited ? { edited } : { brief: handedBrief.value };
  // The handed brief is used up by the first new campaign, even if the member then closes the
  // wizard. It is cleared after the accounts have loaded, so a failed load keeps it for the next
  // try. An edit leaves it alone.
  if (!edited) handedBrief.value = '';
  const saved = await openDialog<{ omniId?: string }>((close) => (
    <Wizard options={options} usable={usable} onSaved={close} />
  ));
  // Closing the dialog without saving gives no result, so neither the message nor the drawer
  // follows.
  if (!saved) return;
  toast(
    edited
      ? savedText()
      : lang(
          'Drafts created — review every channel and format below',
          'Rasimu zimeundwa — kagua kila jukwaa na muundo hapa chini',
        ),
  );
  // A save can succeed without returning an id; then the message is all that is shown.
  if (saved.omniId) void openOmniDrawer(saved.omniId);
}
