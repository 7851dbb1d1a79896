/*
 * Lets the user finish a document's text: it can be typed over, rewritten by the AI on an
 * instruction, or written anew by the server from the wizard's details. All three meet in the
 * wizard's `text` signal, so the AI edit checks the dialog, the text and the step again after its
 * wait, before it puts a reply there. The server's text also goes into `writtenText` and
 * `writtenFrom`, by which the wizard dialog later recognises typed changes and changed details.
 */
import { RefreshCw, Sparkles } from 'lucide-preact';
import { useState } from 'preact/hooks';
import { documentTypeOf } from '#contract/filing-pro/document-types.ts';
import { changeTone } from '#contract/filing-pro/tone-changes.ts';
import { lang } from '#core/language.ts';
import { fail, failureText } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { useDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { filingData } from '../../filings/filing-data.ts';
import { errorWording, FILING_WORDS } from '../../words.ts';
import { aiChat } from '../ai-chat.ts';
import { buildInput, type Wizard } from './wizard-state.ts';

/**
 * In characters, and itself not enough: a trimmed reply of 50 counts as no rewrite, one of 51 is
 * taken. A missing reply has length 0.
 */
const SHORTEST_REWRITE = 50;

/** Has the server write the text from the details. A failure leaves the text as it was. */
export async function writeText(wizard: Wizard): Promise<boolean> {
  const input = buildInput(wizard);
  const result = await filingData.call('POST /filing-pro/documents/preview-text', { bare: true, body: input });
  // An answer without text counts as a failure too, so an empty string never replaces the text
  // here.
  if (!result.ok || !result.data.text) {
    toast(failureText(result.ok ? fail('') : result, errorWording()), 'error');
    return false;
  }
  wizard.text.value = result.data.text;
  wizard.writtenText.value = result.data.text;
  // Kept as a string, since `needsWriting` compares it with the JSON of a freshly built input.
  wizard.writtenFrom.value = JSON.stringify(input);
  return true;
}

function editPrompt(typeKey: string, text: string, instruction: string): string {
  return [
    `You are editing a formal business document ("${documentTypeOf(typeKey)?.name ?? typeKey}"). Here is the CURRENT document text:`,
    `---START---\n${text}\n---END---`,
    `User instruction: "${instruction}"`,
    'Apply the requested changes to the document. Return ONLY the full updated document text. Do not add explanations, markdown formatting, or code blocks. Preserve the line-by-line structure and formatting of the original.',
  ].join('\n\n');
}

async function editWithAi({ text, documentType, step }: Wizard, instruction: string, isOpen: () => boolean) {
  // Text and step are read before the wait, to be compared with what the signals hold once the
  // reply is there.
  const before = text.value;
  const reviewStep = step.value;
  const reply = (await aiChat(editPrompt(documentType.value, before, instruction))) ?? '';
  if (!isOpen()) return undefined;
  if (text.value !== before) return toast(FILING_WORDS.textKept(), 'warning');
  // It may be on its way to the server, and nobody would read it again.
  if (step.value > reviewStep)
    return toast(
      lang('You confirmed the text meanwhile, so it stays as it is', 'Umethibitisha maandishi, hivyo yamebaki yalivyo'),
      'warning',
    );
  // Trimming first lets both patterns meet the code fences at the very ends: a fence line, "Dear
  // Sir" and a closing fence leave "Dear Sir".
  const rewritten = reply
    .trim()
    .replace(/^```.*\n/u, '')
    .replace(/```$/u, '')
    .trim();
  if (rewritten.length > SHORTEST_REWRITE) {
    text.value = rewritten;
    return toast(lang('AI edit applied', 'Marekebisho ya AI yamewekwa'));
  }
  // Without a usable reply the tone change works on the text as it stands. If it returns nothing
  // for this instruction, the text stays untouched.
  const offline = changeTone(text.value, instruction);
  if (!offline)
    return toast(
      lang(
        'AI service unavailable — please edit the text directly',
        'Huduma ya AI haipatikani — tafadhali hariri maandishi mwenyewe',
      ),
      'error',
    );
  text.value = offline.text;
  toast(
    offline.tone === 'formal'
      ? lang('Applied formal tone (offline)', 'Lugha rasmi imewekwa (bila AI)')
      : lang('Applied friendly tone (offline)', 'Lugha ya kirafiki imewekwa (bila AI)'),
  );
}

export function ReviewStep({ wizard, run }: { wizard: Wizard; run: (work: () => unknown) => unknown }) {
  const { isOpen } = useDialog();
  const [instruction, setInstruction] = useState('');
  const [isRewriting, setRewriting] = useState(false);
  // Placeholders in capitals, each named once: "[AMOUNT] [BANK NAME] [AMOUNT]" gives "[AMOUNT],
  // [BANK NAME]", while "[Date]" is not matched. Without a match the set is built from null, which
  // gives an empty string and so no notice.
  const gaps = [...new Set(wizard.text.value.match(/\[[A-Z][A-Z ]+\]/gu))].join(', ');

  // Unlike `regenerate`, this does not go through `run`, so the step can change during the wait.
  // `editWithAi` has to allow for that.
  async function rewrite() {
    if (!instruction.trim()) return;
    setRewriting(true);
    await editWithAi(wizard, instruction.trim(), isOpen);
    setRewriting(false);
    setInstruction('');
  }

  async function regenerate() {
    setRewriting(true);
    if (await writeText(wizard)) toast(lang('Text regenerated', 'Maandishi yameandikwa upya'));
    setRewriting(false);
  }

  return (
    <Stack>
      <TextAreaField
        rows={14}
        readOnly={isRewriting}
        label={lang('Document text', 'Maandishi ya hati')}
        hint={lang(
          'The letterhead, date, address, heading and signatures are added around it.',
          'Nembo, tarehe, anwani, kichwa na sahihi huongezwa kwenye PDF.',
        )}
        field={wizard.text}
      />
      {gaps && <Notice tone="warning">{lang(`Still to fill in: ${gaps}`, `Bado kujazwa: ${gaps}`)}</Notice>}
      <TextField
        label={lang('Tell the AI what to change', 'Iambie AI cha kubadilisha')}
        placeholder={lang('Make it more formal', 'Iwe rasmi zaidi')}
        value={instruction}
        onChange={setInstruction}
      />
      <Row>
        <Button icon={Sparkles} busyLabel={lang('Rewriting...', 'Inaandika upya...')} onClick={rewrite}>
          {lang('AI Edit', 'Hariri kwa AI')}
        </Button>
        <Button icon={RefreshCw} onClick={() => run(regenerate)}>
          {lang('Regenerate', 'Andika upya')}
        </Button>
      </Row>
    </Stack>
  );
}
