/*
 * Runs the dialog in which a person describes a document, has it drafted, and previews, prints,
 * saves or downloads it. openSmartCreate makes one draft of signals, restores earlier work into it
 * and shows the dialog; the request form, the preview and the output buttons then read and write
 * that draft. The output buttons go through saveThen, which stores the document before it passes
 * the id on. Closing the dialog drops the kept copy and remembers the category for the next
 * opening.
 */
import { Download, Eye, Printer, Sparkles } from 'lucide-preact';
import {
  CATEGORIES,
  type Category,
  categoryOf,
  documentTypeOf,
  needsAttendees,
  needsRecipient,
  needsWitness,
} from '#contract/filing-pro/document-types.ts';
import { dotted } from '#core/dotted.ts';
import { keepSignals } from '#core/drafts/keep-signals.ts';
import { lang } from '#core/language.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { useSingleRun } from '#ui/actions/use-single-run.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DraftNotice } from '#ui/form/form-draft.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { confirmDiscard, useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { FILING_WORDS } from '../../words.ts';
import { designName, nameOf, typeName } from '../document-data.ts';
import { downloadPdf, showPdf } from '../document-requests.ts';
import { sealOf } from '../letterhead-settings.ts';
import { currentSettings, refreshLetterhead } from '../signatures.ts';
import { RecipientPicker, WitnessPicker } from './directory-pickers.tsx';
import { generate, openTypeOverride } from './generate.tsx';
import { fetchSignatures, keptSigners, keptWitness } from './kept-signers.ts';
import { MoreOptions } from './more-options.tsx';
import { PaperPreview } from './paper-preview.tsx';
import {
  applySavedDefault,
  buildSmartInput,
  contentOf,
  createSmartDraft,
  directorsOf,
  hasUnsavedWork,
  signersOf,
  type SmartDraft,
} from './smart-state.ts';
import './smart-create.css';

/**
 * Whole words in any letter case, so 'Apply to the bank' matches but 'today' does not. A match
 * merely silences the recipient hint; no name is taken from the text.
 */
const NAMES_A_RECIPIENT = /\b(?:to|for|director|registrar|bank|the\s+manager)\b/iu;

/**
 * Lives as long as the module, so it outlasts a closed dialog. An absent or unknown category key
 * falls back to it.
 */
let lastCategory: Category = CATEGORIES[0];

const categoryNamed = (key: string | undefined) => CATEGORIES.find((category) => category.key === key) ?? lastCategory;

const discardQuestion = () => lang('Discard this document?', 'Tupa hati hii?');

/** Starts a document of another kind, which must not replace the one that has been saved. */
async function pickCategory(draft: SmartDraft, key: string) {
  // Choosing the current category again changes nothing, which keeps the text and the exact type
  // within that category.
  if (key === categoryOf(draft.documentType.value).key) return;
  // The question is asked when there is a body to lose that differs from what was saved. The
  // purpose, recipient and signers survive the switch, so they need no question.
  if (draft.body.value && hasUnsavedWork(draft) && !(await confirmDiscard(discardQuestion()))) return;
  draft.documentType.value = categoryNamed(key).type;
  draft.docId.value = undefined;
  draft.isOverridden.value = false;
  draft.heading.value = '';
  draft.body.value = '';
  // Must follow the change of type, since the saved default is looked up by type. Without
  // keepsEdits it also overwrites a design or header text chosen by hand.
  applySavedDefault(draft);
}

function statusLine(draft: SmartDraft): string {
  const name = signersOf(draft)[0]?.name;
  return dotted(
    typeName(draft.documentType.value),
    `${lang('Template', 'Muundo')}: ${designName(draft.template.value)}`,
    name ? lang(`Signed by ${name}`, `Inasainiwa na ${name}`) : lang('No signatory yet', 'Bado hakuna msaini'),
    sealOf(currentSettings()) ? lang('Seal ✓', 'Muhuri ✓') : lang('No seal', 'Hakuna muhuri'),
  );
}

/**
 * Lists what the chosen type still lacks, joined by '; '. Conditions that do not hold leave a
 * falsy entry, which is filtered out, so a complete draft gives '' and shows no hint. Types that
 * need a witness skip the signatory hint because signersOf returns a deponent for them in every
 * case. Picked signatories also count as directors present when no attendees are chosen, through
 * directorsOf.
 */
function missingHints(draft: SmartDraft): string {
  const type = draft.documentType.value;
  return [
    needsRecipient(type) &&
      !draft.recipient.value &&
      !NAMES_A_RECIPIENT.test(draft.purpose.value) &&
      lang('a recipient (or mention them in your prompt)', 'mpokeaji (au mtaje kwenye maelezo yako)'),
    needsWitness(type) &&
      !draft.witness.value &&
      lang('the Commissioner / Advocate witness', 'shahidi (Kamishna / Wakili)'),
    needsAttendees(type) &&
      directorsOf(draft).length === 0 &&
      lang(
        'the directors present (quorum) — under More options',
        'wakurugenzi waliohudhuria (akidi) — kwenye Machaguo zaidi',
      ),
    !needsWitness(type) &&
      signersOf(draft).length === 0 &&
      lang('a signatory (or save a default in More options)', 'msaini (au hifadhi wa kawaida kwenye Machaguo zaidi)'),
  ]
    .filter(Boolean)
    .join('; ');
}

/** A letter to somebody else is stored beside the one that has been saved. */
function documentToReplace({ docId, savedContent }: SmartDraft, content: string): string | undefined {
  // contentOf stores a pair of design and input, so index 1 is the input. The docId test below
  // runs first because savedContent starts as '', which JSON.parse would reject. Two contents
  // without a recipient compare as equal, so the saved document is replaced.
  const addressee = (of: string) => JSON.parse(of)[1].recipient?.rawBlock;
  return docId.value && addressee(savedContent.value) === addressee(content) ? docId.value : undefined;
}

/** Every way out of the smart create saves first, so that the PDF is what the preview shows. */
async function saveThen(draft: SmartDraft, then: (documentId: string) => unknown) {
  // Each entry reports text left in a search box without a choice being made. The first one found
  // stops the save, as that text would otherwise be missing from the document unnoticed.
  const leftOver = [...draft.leftOver].map((problem) => problem()).find(Boolean);
  if (leftOver) return toast(leftOver, 'error');
  if (!draft.body.value.trim()) return toast(lang('Generate content first', 'Andaa maandishi kwanza'), 'error');
  const isSaved = await runRequest({
    async request() {
      // Signatures come first because buildSmartInput copies their images into the input. If
      // fetching them fails, that result is returned and nothing is saved.
      const signed = await fetchSignatures(draft);
      if (!signed.ok) return signed;
      // Taken before the save is sent, so edits made while it runs still differ from savedContent
      // and count as unsaved.
      const content = contentOf(draft);
      const saved = await draft.save({
        documentId: documentToReplace(draft, content),
        documentType: draft.documentType.value,
        templateDesign: draft.template.value,
        input: buildSmartInput(draft),
        regenerateText: true,
      });
      if (saved.ok) {
        // The id and the content are set together: documentToReplace relies on savedContent
        // describing the document that docId names.
        draft.docId.value = saved.data;
        draft.savedContent.value = content;
      }
      return saved;
    },
    failure: lang('Save failed', 'Imeshindwa kuhifadhi'),
  });
  if (isSaved && draft.docId.value) await then(draft.docId.value);
}

function Outputs({ draft }: { draft: SmartDraft }) {
  const typeKey = draft.documentType.value;
  const fileName = (documentTypeOf(typeKey)?.name ?? 'document').toLowerCase().replaceAll(/\s+/gu, '-');
  // A type named 'Loan Application' with an id starting '1a2b3c4d' gives
  // 'loan-application-1a2b3c4d'.
  const download = (id: string) => downloadPdf(id, `${fileName}-${id.slice(0, 8)}`, lang('Downloaded', 'Imepakuliwa'));
  const { running: busy, run } = useSingleRun();
  // Builds a click handler that saves and then runs the given step. The buttons share one run, so
  // while one of them is working they are all disabled and two saves cannot overlap from here.
  const saving = (then: (documentId: string) => unknown) => () => run(() => saveThen(draft, then));
  return (
    <>
      <IconButton
        disabled={busy}
        icon={Eye}
        label={lang('Preview PDF', 'Onyesha PDF')}
        onClick={saving((id) => showPdf(id, typeName(typeKey), 'preview'))}
      />
      <IconButton
        disabled={busy}
        icon={Printer}
        label={WORDS.print()}
        onClick={saving((id) => showPdf(id, typeName(typeKey), 'print'))}
      />
      <Button disabled={busy} onClick={saving(() => toast(lang('Document saved', 'Hati imehifadhiwa')))}>
        {WORDS.save()}
      </Button>
      <Button
        disabled={busy}
        variant={draft.body.value ? 'primary' : 'secondary'}
        icon={Download}
        onClick={saving(download)}
      >
        {WORDS.download()}
      </Button>
    </>
  );
}

function Request({ draft }: { draft: SmartDraft }) {
  const typeKey = draft.documentType.value;
  const hasDraft = draft.body.value !== '';
  const hints = missingHints(draft);
  return (
    <Stack>
      <Segmented<string>
        label={WORDS.category()}
        options={CATEGORIES.map((category) => ({ value: category.key, label: nameOf(category) }))}
        value={categoryOf(typeKey).key}
        onChange={(key) => void pickCategory(draft, key)}
      />
      <TextAreaField
        rows={3}
        field={draft.purpose}
        label={lang('What is the document for?', 'Hati hii ni ya nini?')}
        placeholder={lang('Apply for a loan to stock our new branch', 'Kuomba mkopo wa stoki ya tawi letu jipya')}
        hint={hints && lang(`The AI may still need: ${hints}`, `AI bado inaweza kuhitaji: ${hints}`)}
      />
      {needsRecipient(typeKey) && <RecipientPicker draft={draft} />}
      {needsWitness(typeKey) && <WitnessPicker draft={draft} />}
      <Row>
        <Button
          variant={hasDraft ? 'secondary' : 'primary'}
          icon={Sparkles}
          busy={draft.generating.value}
          busyLabel={lang('Drafting…', 'Inaandaa…')}
          onClick={() => void generate(draft, hasDraft)}
        >
          {hasDraft ? lang('Regenerate', 'Andaa upya') : lang('Generate', 'Andaa')}
        </Button>
        {draft.aiPicked.value && (
          <Button variant="link" onClick={() => void openTypeOverride(draft)}>
            {lang('Change type', 'Badilisha aina')}
          </Button>
        )}
      </Row>
      <Text size="small" tone="neutral">
        {statusLine(draft)}
      </Text>
      <MoreOptions draft={draft} />
    </Stack>
  );
}

interface SmartDialogProps {
  draft: SmartDraft;
  /** Offered when it was filled in from what was typed earlier. */
  startAfresh: (() => unknown) | undefined;
}

function SmartDialog({ draft, startAfresh }: SmartDialogProps) {
  useUnsavedGuard(() => hasUnsavedWork(draft), discardQuestion());
  return (
    <Dialog id="sc-modal" size="wide" title={FILING_WORDS.smartCreate()} footer={<Outputs draft={draft} />}>
      <div class="smart-create">
        <Stack>
          {startAfresh && <DraftNotice onAfresh={startAfresh} />}
          <Request draft={draft} />
        </Stack>
        <PaperPreview draft={draft} />
      </div>
    </Dialog>
  );
}

export async function openSmartCreate(categoryKey?: string) {
  const draft = createSmartDraft(categoryNamed(categoryKey).type);
  // The parts taken out here are working state, a set and a function, which make no sense in a
  // later session. The remaining signals are what gets kept.
  const {
    leftOver: _leftOver,
    lacksRecipient: _lacks,
    generating: _generating,
    isClosed: _isClosed,
    save: _save,
    ...parts
  } = draft;
  const signers = { signatories: keptSigners(draft.signatories), attendees: keptSigners(draft.attendees) };
  // Spread order matters: the wrapped signers and witness replace the plain signals of the same
  // names in parts.
  const kept = { ...parts, ...signers, witness: keptWitness(draft) };
  const keeping = keepSignals('smart-document', kept, { holdsWork: () => hasUnsavedWork(draft) });
  // Waits for the restore, so the dialog opens with the earlier work in place and knows whether to
  // offer a fresh start.
  const { isRestored, drop } = await keeping.settled;
  // Not awaited, so the dialog need not wait for the letterhead. By the time it arrives the person
  // may have changed the look, hence keepsEdits: a field is refilled only if it still equals what
  // was last filled in.
  void refreshLetterhead().then(() => {
    applySavedDefault(draft, { keepsEdits: true });
    void fetchSignatures(draft);
  });
  await openDialog((close) => {
    function startAfresh() {
      // The kept copy goes before the new dialog opens, or the fresh draft would be filled from it
      // again.
      drop();
      close();
      void openSmartCreate(categoryKey);
    }
    return <SmartDialog draft={draft} startAfresh={isRestored ? startAfresh : undefined} />;
  });
  drop();
  draft.isClosed.value = true;
  // Read from the draft and not from categoryKey, since the type may have changed while the dialog
  // was open.
  lastCategory = categoryOf(draft.documentType.value);
}
