/*
 * Runs the document wizard from opening to download, for a new document or a stored one. One
 * `Wizard` of signals is shared by the steps: type, design, details, review and save. Leaving the
 * details has the server write the text where needed, and the last step saves, merging with what
 * is stored by then, and downloads the PDF. `openedWith` is the common base: it tells whether
 * there is unsaved work and what was changed here. It must therefore be renewed whenever the
 * content is stored or filled in by the program.
 */
import { batch } from '@preact/signals';
import { FileText, Gavel, Landmark, Mail } from 'lucide-preact';
import type { DocumentInput } from '#contract/filing-pro/business-document.ts';
import { CATEGORIES, DOC_TYPES, documentTypeOf } from '#contract/filing-pro/document-types.ts';
import { designForType } from '#contract/filing-pro/letterhead-designs.ts';
import { keepSignals } from '#core/drafts/keep-signals.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { useSingleRun } from '#ui/actions/use-single-run.ts';
import { WORDS } from '#ui/common-words.ts';
import { Tile } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DraftNotice } from '#ui/form/form-draft.tsx';
import { joinByAsking } from '#ui/form/join-by-asking.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Stepper } from '#ui/screen/stepper.tsx';
import { filingData } from '../../filings/filing-data.ts';
import { errorWording, FILING_WORDS } from '../../words.ts';
import { DesignPicker } from '../design-picker.tsx';
import { designName, nameOf, typeName } from '../document-data.ts';
import { downloadPdf } from '../document-requests.ts';
import { artworkOf, companyFields, startingDesign } from '../letterhead-settings.ts';
import { currentSettings, refreshLetterhead } from '../signatures.ts';
import { Composer } from './composer.tsx';
import { ReviewStep, writeText } from './review-step.tsx';
import {
  buildInput,
  type Content,
  createWizard,
  fillEmpty,
  takeBankFromRecipient,
  type Wizard,
} from './wizard-state.ts';

/**
 * The order matters: steps are compared with `>=`, `next` adds one, and the labels of the stepper
 * stand in the same order. `createWizard` opens a stored document at 3, the review.
 */
const [TYPE_STEP, DESIGN_STEP, DETAILS_STEP, REVIEW_STEP, SAVE_STEP] = [0, 1, 2, 3, 4];
const CATEGORY_ICONS = { corporate_letters: Mail, legal_declarations: Gavel, board_resolutions: Landmark };

/**
 * An empty `chosenDesign` falls back to the design from the settings. Either one then passes
 * through `designForType`, so the result can change with the type.
 */
function designOf({ chosenDesign, documentType }: Wizard): string {
  return designForType(chosenDesign.value || startingDesign(currentSettings(), documentType.value), documentType.value);
}

/**
 * Choosing the same type again keeps the chat. Another type clears it but leaves the text, which
 * `isOfOtherType` recognises later by the type in `writtenFrom`.
 */
function chooseType(wizard: Wizard, key: string) {
  if (key === wizard.documentType.value) return;
  batch(() => {
    wizard.documentType.value = key;
    wizard.messages.value = [];
    wizard.sectionIndex.value = 0;
    wizard.isThinking.value = false;
  });
}

const readDocument = (documentId: string) =>
  filingData.call('GET /filing-pro/documents/:documentId', { bare: true, params: { documentId } });

const contentOf = (wizard: Wizard): Content => ({
  text: wizard.text.value,
  templateDesign: designOf(wizard),
  input: buildInput(wizard),
});

/**
 * An array without keys, in the order of `contentOf`: text, design, input. `contentToSave` and
 * `sendWizard` take it apart by position, so a change of that order must be made there too.
 * Passing `text` replaces the value but keeps its place.
 */
const printOf = (wizard: Wizard, text = wizard.text.value) =>
  JSON.stringify(Object.values({ ...contentOf(wizard), text }));

/** On a stored document only what was changed here is put on it as it now stands. */
async function contentToSave(wizard: Wizard): Promise<Result<Content>> {
  const documentId = wizard.documentId.value;
  const mine = contentOf(wizard);
  // A document that has no id yet has nothing stored to be joined with.
  if (!documentId) return succeed(mine);
  const [text, templateDesign, input] = JSON.parse(wizard.openedWith.value);
  const joined = await joinByAsking<Content>({
    before: { text, templateDesign, input },
    mine,
    sent: wizard.sent.value,
    // The stored document goes through `createWizard` and `contentOf` as well, so that all sides
    // of the comparison are built the same way and differ only where the content does.
    read: async () =>
      mapResult(await readDocument(documentId), (stored) => ({
        ...contentOf(createWizard(stored)),
        // The server's own draft stands there, which nobody typed.
        ...(wizard.owesText.value && { text }),
      })),
  });
  // Remembered before the request goes out. If saving then fails, the next try can tell its own
  // earlier values from those of somebody else.
  if (joined.ok) wizard.sent.value = mine;
  return joined;
}

/**
 * Saves in two requests: first the details and design, which yields the id, then the text. If the
 * second fails, the document exists already, and the id kept in the wizard makes the next try go
 * to that same document.
 */
async function sendWizard(wizard: Wizard): Promise<Result> {
  const content = await contentToSave(wizard);
  if (!content.ok) return content;
  const { text, templateDesign, input } = content.data;
  // Must be read before `documentId` is set below, or a first save would look like a later one.
  const hasServerDraft = !wizard.documentId.value || wizard.owesText.value;
  const [formerText] = JSON.parse(wizard.openedWith.value);
  const saved = await wizard.save({
    documentId: wizard.documentId.value,
    documentType: wizard.documentType.value,
    templateDesign,
    input,
    regenerateText: false,
  });
  if (!saved.ok) return saved;
  wizard.documentId.value = saved.data;
  // Stays true if the text request fails, so that `holdsWork` still reports unsaved work although
  // the print below may equal the content.
  wizard.owesText.value = hasServerDraft;
  // Until the text is accepted, the former one stands there, which somebody else may change.
  wizard.openedWith.value = printOf(wizard, hasServerDraft ? undefined : formerText);
  const accepted = await filingData.call('PATCH /filing-pro/documents/:documentId/text', {
    bare: true,
    params: { documentId: saved.data },
    body: { text },
  });
  // Only now do details and text both stand on the server, so the present content becomes the new
  // base and the remembered try is dropped.
  if (accepted.ok) {
    wizard.owesText.value = false;
    wizard.openedWith.value = printOf(wizard);
    wizard.sent.value = undefined;
  }
  return accepted;
}

async function saveAndDownload(wizard: Wizard): Promise<boolean> {
  const isSaved = await runRequest({
    request: () => sendWizard(wizard),
    success: lang('Document saved successfully!', 'Hati imehifadhiwa!'),
    failure: errorWording(),
  });
  // Spaces become underscores for the file name: "Board Resolution" gives "Board_Resolution". An
  // unknown type gives "Document".
  const name = documentTypeOf(wizard.documentType.value)?.name.replaceAll(/\s+/gu, '_') ?? 'Document';
  // The result tells only whether the save succeeded; how the download went does not change it.
  if (isSaved && wizard.documentId.value) await downloadPdf(wizard.documentId.value, name);
  return isSaved;
}

/** Saves this document, then starts the other one with the same details. */
async function startCompanion(wizard: Wizard, companion: string) {
  if (!(await saveAndDownload(wizard))) return;
  // `sectionIndex` has to be set after `chooseType`, which puts it back to 0. Without an id the
  // next save makes a new document, and the empty text makes `needsWriting` ask for a new one.
  batch(() => {
    takeBankFromRecipient(wizard);
    chooseType(wizard, companion);
    wizard.documentId.value = undefined;
    wizard.text.value = '';
    wizard.sectionIndex.value = 1;
    wizard.step.value = DETAILS_STEP;
  });
}

function TypeStep({ wizard }: { wizard: Wizard }) {
  return (
    <>
      {CATEGORIES.map((category) => (
        <Stack key={category.key} gap="small">
          <Text strong>{nameOf(category)}</Text>
          <Grid gap="small">
            {DOC_TYPES.filter((type) => type.category === category.key).map((type) => (
              <Tile
                key={type.key}
                icon={CATEGORY_ICONS[category.key]}
                title={nameOf(type)}
                description={lang(type.description, type.descriptionSw)}
                selected={type.key === wizard.documentType.value}
                onClick={() => chooseType(wizard, type.key)}
              />
            ))}
          </Grid>
        </Stack>
      ))}
    </>
  );
}

function SaveStep({ wizard, run }: { wizard: Wizard; run: (work: () => unknown) => unknown }) {
  const companion = documentTypeOf(wizard.documentType.value)?.companion;
  return (
    <EmptyState
      icon={FileText}
      tone="accent"
      title={typeName(wizard.documentType.value)}
      action={
        companion && (
          <Button id="dg-companion-btn" onClick={() => run(() => startCompanion(wizard, companion))}>
            {lang('+ Generate', '+ Andaa')} {typeName(companion)}
          </Button>
        )
      }
    >
      {lang('Template', 'Muundo')}: {designName(designOf(wizard))}
      <br />
      {lang(
        'The document will be saved and a PDF will be generated for download.',
        'Hati itahifadhiwa, na PDF itaandaliwa ili uipakue.',
      )}
    </EmptyState>
  );
}

function nextLabel(step: number): string {
  if (step === SAVE_STEP) return lang('Save & Download PDF', 'Hifadhi & Pakua PDF');
  return step === REVIEW_STEP ? lang('Confirm & Continue', 'Thibitisha') : lang('Next', 'Endelea');
}

const mayWriteAgain = () =>
  vxConfirm(
    lang(
      'The details have changed. Write the text again from them? Your own changes to the text would be lost.',
      'Maelezo yamebadilika. Maandishi yaandikwe upya? Mabadiliko uliyofanya kwenye maandishi yatapotea.',
    ),
    { okText: lang('Write again', 'Andika upya'), cancelText: lang('Keep my text', 'Acha maandishi yangu') },
  );

/**
 * Compares the type inside `writtenFrom` with the chosen one. Where nothing was recorded, the
 * chosen type stands in for it, so the text counts as belonging to it. An empty text belongs to no
 * type and gives false.
 */
function isOfOtherType({ text, writtenFrom, documentType }: Wizard): boolean {
  const from: DocumentInput = JSON.parse(writtenFrom.value ?? '{}');
  return text.value !== '' && (from.documentType ?? documentType.value) !== documentType.value;
}

/** Unchanged details leave the reviewed text alone, and a draft of the smart create does not follow from them. */
function needsWriting(wizard: Wizard): boolean {
  if (!wizard.text.value || isOfOtherType(wizard)) return true;
  const input = buildInput(wizard);
  // An input with a `body` is not written again for changed details; only the checks above can
  // cause that.
  return !input.body && wizard.writtenFrom.value !== JSON.stringify(input);
}

/** Answers whether the review may open: never on a text that was written for another type. */
async function renewText(wizard: Wizard): Promise<boolean> {
  const { text, writtenText, writtenFrom } = wizard;
  const isForeign = isOfOtherType(wizard);
  // `writtenText` starts empty, so the text of a stored document counts as edited until the server
  // has written it in this wizard.
  const isEdited = text.value !== '' && text.value !== writtenText.value;
  if (isEdited && !isForeign && !(await mayWriteAgain())) {
    // Records the present details as the source although the text was kept, so the question does
    // not return until they change again.
    writtenFrom.value = JSON.stringify(buildInput(wizard));
    return true;
  }
  // If writing fails, a text of the right type may still be reviewed. So may an empty one, which
  // can be typed by hand: `next` does not let it past the review.
  return (await writeText(wizard)) || !isForeign;
}

function holdsWork(wizard: Wizard): boolean {
  const { step, messages, text, unsent, openedWith, owesText } = wizard;
  // Choosing only a type or design on the first two steps is not yet work worth keeping. From the
  // details on, a difference from `openedWith` is.
  const hasBegun = step.value >= DETAILS_STEP || messages.value.length > 0 || text.value !== '';
  return owesText.value || unsent.value.trim() !== '' || (hasBegun && printOf(wizard) !== openedWith.value);
}

interface WizardDialogProps {
  wizard: Wizard;
  /** Offered when the wizard was filled in from a draft. */
  startAfresh: (() => unknown) | undefined;
  close: () => void;
}

function WizardDialog({ wizard, startAfresh, close }: WizardDialogProps) {
  const step = wizard.step.value;
  // What was changed on another step while the text is written or saved would be neither in it nor kept.
  const { running, run } = useSingleRun();
  useUnsavedGuard(() => holdsWork(wizard));

  async function next() {
    if (!wizard.documentType.value)
      return toast(lang('Please select a document type', 'Tafadhali chagua aina ya hati'), 'error');
    // From the review on, since the earlier steps come before there is a text.
    if (step >= REVIEW_STEP && !wizard.text.value.trim())
      return toast(lang('Please write the document text', 'Tafadhali andika maandishi ya hati'), 'error');
    // A failed save leaves the dialog open with everything in it.
    if (step === SAVE_STEP) return (await saveAndDownload(wizard)) ? close() : undefined;
    if (step === DETAILS_STEP && needsWriting(wizard) && !(await renewText(wizard))) return undefined;
    // `step` is the one shown at the click. It still holds after the waits above, because Back and
    // the stepper do nothing while `run` is busy.
    wizard.step.value = step + 1;
  }

  return (
    <Dialog
      id="dg-wizard-view"
      size="large"
      title={wizard.documentType.value ? typeName(wizard.documentType.value) : FILING_WORDS.newDocument()}
      footer={
        <>
          <Button id="dg-btn-back" disabled={running || step === TYPE_STEP} onClick={() => (wizard.step.value -= 1)}>
            {WORDS.back()}
          </Button>
          <Button id="dg-btn-next" variant="primary" onClick={() => run(next)}>
            {nextLabel(step)}
          </Button>
        </>
      }
    >
      <Stack key={step}>
        {startAfresh && (
          <DraftNotice
            onAfresh={() => {
              close();
              startAfresh();
            }}
          />
        )}
        <Stepper
          current={step}
          onSelect={(chosen) => !running && (wizard.step.value = chosen)}
          steps={[
            WORDS.type(),
            lang('Design', 'Muundo'),
            lang('Details', 'Maelezo'),
            lang('Review', 'Pitia'),
            WORDS.save(),
          ]}
        />
        {step === TYPE_STEP && <TypeStep wizard={wizard} />}
        {step === DESIGN_STEP && (
          <DesignPicker
            documentType={wizard.documentType.value}
            value={designOf(wizard)}
            onChange={(design) => (wizard.chosenDesign.value = design)}
          />
        )}
        {step === DETAILS_STEP && <Composer wizard={wizard} />}
        {step === REVIEW_STEP && <ReviewStep wizard={wizard} run={run} />}
        {step === SAVE_STEP && <SaveStep wizard={wizard} run={run} />}
      </Stack>
    </Dialog>
  );
}

/** The wizard outlives the page until it is closed. Answers whether it was filled in from its draft. */
async function showWizard(wizard: Wizard, restart: () => unknown): Promise<boolean> {
  // Set before the draft is read, because `openedWith` is itself among the kept parts: a restored
  // draft brings its own base, which must not be overwritten by a print of the restored content.
  wizard.openedWith.value = printOf(wizard);
  const { isThinking: _isThinking, save: _save, sent: _sent, ...parts } = wizard;
  const { isRestored, drop } = await keepSignals(`document:${wizard.documentId.value ?? ''}`, parts, {
    holdsWork: () => holdsWork(wizard),
  }).settled;
  function startAfresh() {
    // The draft goes first, since the restarted wizard looks for one under the same key.
    drop();
    restart();
  }
  // Not awaited, so the caller goes on while the dialog is open. The draft is dropped once it
  // closes.
  void openDialog((close) => (
    <WizardDialog wizard={wizard} startAfresh={isRestored ? startAfresh : undefined} close={() => close()} />
  )).then(drop);
  return isRestored;
}

export async function startWizard() {
  const wizard = createWizard();
  const isRestored = await showWizard(wizard, startWizard);
  await refreshLetterhead();
  // Asked before the settings are filled in, as they change the content and would look like typed
  // work.
  const isUntouched = !isRestored && !holdsWork(wizard);
  fillEmpty(wizard, companyFields(currentSettings()));
  const name = artworkOf(currentSettings(), 'signatureName');
  // Only the first signer, and only without a name, takes the one from the settings; a second
  // empty signer stays empty.
  wizard.signatories.value = wizard.signatories.value.map((signer, index) =>
    index || signer.name ? signer : { ...signer, name },
  );
  // Makes the filled-in values part of the base. Where a draft was restored or typing has begun,
  // the older base stays, so that work still shows as a difference.
  if (isUntouched) wizard.openedWith.value = printOf(wizard);
}

export async function editDocument(documentId: string, onLoaded: () => void) {
  // The letterhead is awaited along with the document, because the first print in `showWizard`
  // depends on the settings through `designOf`.
  const read = await forDialog(Promise.all([readDocument(documentId), refreshLetterhead()]));
  if (!read) return undefined;
  const [stored] = read;
  if (!stored.ok) return toast(FILING_WORDS.documentNotLoaded(), 'error');
  const wizard = createWizard(stored.data);
  // Takes the stored text as written from the stored details, so going through the details step
  // unchanged does not write it again.
  wizard.writtenFrom.value = JSON.stringify(buildInput(wizard));
  onLoaded();
  // A restart reads the document anew; `onLoaded` has been called by then and is replaced by an
  // empty function.
  await showWizard(wizard, () => editDocument(documentId, () => {}));
}
