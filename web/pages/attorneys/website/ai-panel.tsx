/*
 * Collects a brief, a firm name and attachments for the AI, and sends them to have the site
 * designed or a single page written. The inputs are signals at module level, so the panel and
 * generatePageHtml, which the page editor calls, work from the same brief and firm name. A design
 * is merged into the studio's editor state, while page HTML is handed back through a callback.
 * Both need a firm name before a request goes out.
 */
import { signal } from '@preact/signals';
import { Paperclip } from 'lucide-preact';
import type { AiAttachment, DesignMode } from '#contract/attorneys/website/website-requests.ts';
import { dotted } from '#core/dotted.ts';
import { readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { fail } from '#core/requests/request.ts';
import { changedFields } from '#core/saves/changed-fields.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Fold } from '#ui/display/fold.tsx';
import { Text } from '#ui/display/text.tsx';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { whenOk } from './site-data.ts';
import { aiBusy, edit, editor, whileBusy } from './studio-state.ts';

const MOST_ATTACHMENTS = 12;
/**
 * Applies to each text file separately; what lies beyond it is cut off before sending.
 */
const MOST_CHARACTERS = 12_000;

/**
 * These live outside the component, so they outlast the panel being taken off the screen and can
 * be read by generatePageHtml.
 */
const brief = signal('');
const aiFirmName = signal('');
const generateImages = signal(true);
const attachments = signal<AiAttachment[]>([]);

/**
 * The override wins unless it is blank. An override of two spaces trims to nothing, so the name in
 * the editor is used; if that is blank too, the result is an empty string and the callers stop
 * with needFirm.
 */
const firmName = () => aiFirmName.value.trim() || editor.value.firmName.trim();
const needFirm = () => fail(lang('Enter a firm name for AI generation.', 'Weka jina la kampuni ili AI iandike.'));

/**
 * Turns a file into one of three shapes: pictures carry their bytes as a data URL, text files
 * carry their opening characters, and anything else carries a line naming the file.
 */
async function readFileAsAttachment(file: File): Promise<AiAttachment> {
  const { name, type } = file;
  if (/^image\//i.test(type)) {
    const dataBase64 = await readDataUrl(file);
    // Throwing makes attach reject the whole batch and show its message.
    if (!dataBase64) throw new Error('read_failed');
    // The role comes from the file name alone: "Firm-Logo.png" is sent as a logo, "office.png" as
    // a photo.
    return { name, mimeType: type, dataBase64, role: /logo/i.test(name) ? 'logo' : 'photo' };
  }
  // The extension is tested as well because browsers may report an empty type for files such as
  // .md; those are then sent as text/plain.
  if (type.startsWith('text/') || /\.(txt|md|csv|json)$/i.test(name))
    return {
      name,
      mimeType: type || 'text/plain',
      role: 'document',
      text: (await file.text()).slice(0, MOST_CHARACTERS),
    };
  // A PDF, which the chooser accepts, ends up here: its contents are not read, and the AI gets
  // this sentence in their place.
  const text = `[Binary attachment: ${name} — paste key profile text into the prompt if needed]`;
  return { name, mimeType: type || 'application/octet-stream', role: 'document', text };
}

async function attach(files: File[]): Promise<void> {
  // One unreadable file fails the batch, so either all the chosen files are added or none.
  const read = await Promise.all(files.map(readFileAsAttachment)).catch(() => undefined);
  // Earlier attachments come first, so the newest are dropped at the limit: with 10 attached and 4
  // more chosen, the first 2 of the new ones fit. The list is read after the files are, so a badge
  // removed meanwhile stays removed.
  if (read) attachments.value = [...attachments.value, ...read].slice(0, MOST_ATTACHMENTS);
  else await vxAlert(lang('Could not read file', 'Imeshindwa kusoma faili'));
}

function design(mode: DesignMode) {
  const body = {
    mode,
    prompt: brief.value,
    firmName: firmName(),
    attachments: attachments.value,
    generateImages: generateImages.value,
  };
  // Must be taken before the request starts, as it is the baseline for finding what was edited
  // during the wait. If the phone number is changed meanwhile and the design brings another, the
  // person's number is spread last and wins.
  const before = editor.value;
  return runRequest({
    // The missing name is reported from inside the request, so it takes the same failure path as a
    // refused call. A reply without a website counts as an empty one and brings no new values.
    request: async () =>
      body.firmName
        ? whenOk(whileBusy(firm.call('POST /attorneys/firm-site-templates/design', { body })), ({ website = {} }) =>
            // What the person changed while the AI worked stands.
            edit({ ...website, ...changedFields(before, editor.value) }),
          )
        : needFirm(),
    success: ({ sandboxNote }) =>
      dotted(lang('Applied. Look it over, then save.', 'Imewekwa. Ikague, kisha hifadhi.'), sandboxNote),
    failure: firmFailure(),
  });
}

interface PageWriting {
  /** Whoever has left the page's form meanwhile hears no more of it. */
  isWanted: () => boolean;
  onHtml: (html: string) => void;
}

/**
 * Doesn't touch the editor state itself; the caller decides through onHtml where the text goes.
 */
export function generatePageHtml(pageType: string, { isWanted, onHtml }: PageWriting) {
  return runRequest({
    async request() {
      if (!firmName()) return needFirm();
      // A blank brief becomes undefined, so no practice focus is passed rather than an empty one.
      const body = { pageType, firmName: firmName(), practiceFocus: brief.value.trim() || undefined };
      const written = await whileBusy(firm.call('POST /attorneys/generate-firm-page', { body }));
      if (!written.ok) return written;
      // HTML of nothing but whitespace counts as a failure, and returning before onHtml is what
      // keeps the text already on the page.
      if (!written.data.html?.trim())
        return fail(lang('The AI wrote nothing, so the page was kept.', 'AI haikuandika kitu, hivyo ukurasa umebaki.'));
      onHtml(written.data.html);
      return written;
    },
    // Yields an empty text once the form is closed, in place of the message.
    success: ({ sandboxNote }) =>
      isWanted() ? dotted(lang('Page HTML generated', 'HTML ya ukurasa imetengenezwa'), sandboxNote) : '',
    failure: firmFailure(),
  });
}

export function AiPanel() {
  // The page editor's writing button reads the same flag, so a run started in one place also
  // disables the buttons in the other.
  const disabled = aiBusy.value;
  return (
    <Fold title={lang('AI customize', 'Boresha kwa AI')}>
      <Text block tone="neutral">
        {lang(
          'Describe your firm, upload a company profile and photos, and AI builds a NEW custom template — copy, SEO, and images — without overwriting stock themes.',
          'Eleza kampuni yako, pakia wasifu na picha, na AI itaunda kiolezo KIPYA — maandishi, SEO na picha — bila kubadilisha mandhari yaliyopo.',
        )}
      </Text>
      <TextAreaField
        rows={4}
        field={brief}
        label={lang('Brief / prompt', 'Maelezo kwa AI')}
        placeholder={lang(
          'We are a Dar-based firm specializing in corporate & conveyancing. Tone: trustworthy, modern. Include Kiswahili…',
          'Sisi ni kampuni ya Dar inayoshughulikia kampuni na ardhi. Mtindo: wa kuaminika, wa kisasa…',
        )}
      />
      <TextField
        field={aiFirmName}
        label={lang('Firm name (optional override)', 'Jina la kampuni (si lazima)')}
        placeholder={lang('Leave blank to use site identity', 'Acha wazi kutumia jina la tovuti')}
      />
      <Row>
        <ChooseFiles multiple accept="image/*,.txt,.md,.csv,.pdf,text/plain" onFiles={attach}>
          {(open) => (
            <Button size="small" icon={Paperclip} onClick={open}>
              {lang('Attach profile / docs / images', 'Ambatisha wasifu / nyaraka / picha')}
            </Button>
          )}
        </ChooseFiles>
        {attachments.value.map(({ name }, index) => (
          <Badge onRemove={() => (attachments.value = attachments.value.toSpliced(index, 1))}>
            {name || `file-${index + 1}`}
          </Badge>
        ))}
      </Row>
      <CheckboxField
        field={generateImages}
        label={lang(
          'AI create images (logo, hero, slides, practice, team)',
          'AI itengeneze picha (nembo, picha kuu, slaidi, kazi, timu)',
        )}
      />
      <ActionButtons
        actions={[
          { label: lang('Customize with AI', 'Boresha kwa AI'), disabled, run: () => design('customize') },
          { label: lang('Suggest design', 'Pendekeza muundo'), disabled, run: () => design('suggest') },
          { label: lang('Copy only', 'Maandishi tu'), disabled, run: () => design('generate') },
        ]}
      />
    </Fold>
  );
}
