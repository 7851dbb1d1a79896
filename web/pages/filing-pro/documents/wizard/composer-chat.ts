/*
 * Carries the conversation that fills in a document's details beside the section cards. Free text
 * goes through tellComposer, which fills empty fields and reports which ones; confirming a card
 * goes through confirmSection, which moves to the next section and asks the AI for a remark in the
 * background. Both write to the wizard's signals, and say stamps each message with the current
 * section. Replies that arrive after the document type has changed are dropped.
 */
import { extractDetails, SECTION_GROUPS, type SectionKey } from '#contract/filing-pro/detail-fields.ts';
import { documentTypeOf, sectionsOf } from '#contract/filing-pro/document-types.ts';
import { lang } from '#core/language.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { aiChat } from '../ai-chat.ts';
import { jsonIn, textIn } from '../ai-replies.ts';
import { recordIn } from '../letterhead-settings.ts';
import { type ComposerMessage, fieldsOfWizard, fillEmpty, takeBankFromRecipient, type Wizard } from './wizard-state.ts';

export const sectionTitle = (key: SectionKey) => lang(SECTION_GROUPS[key].title, SECTION_GROUPS[key].titleSw);

/**
 * Assigns a new array, since pushing into the old one would not notify the signal's readers. The
 * stamped index decides beside which card the message appears.
 */
function say({ messages, sectionIndex }: Wizard, role: ComposerMessage['role'], text: string) {
  messages.value = [...messages.value, { role, text, sectionIndex: sectionIndex.value }];
}

/**
 * Tick boxes are left out on both sides of the share, as an unticked one may be a real answer.
 * Three filled out of twelve gives '3/12 fields'.
 */
export function filledCount(wizard: Wizard): string {
  const fields = fieldsOfWizard(wizard).filter(({ type }) => type !== 'check');
  const share = `${fields.filter(({ key }) => wizard.details.value[key]).length}/${fields.length}`;
  return lang(`${share} fields`, `sehemu ${share}`);
}

/** Tells later whether the chat is still about the same type of document. Another type begins a chat of its own. */
function chatCheck({ documentType }: Wizard) {
  const type = documentType.value;
  return () => documentType.value === type;
}

async function askForComment(wizard: Wizard, section: SectionKey) {
  const isSameChat = chatCheck(wizard);
  const values = SECTION_GROUPS[section].fields
    .map(({ key }) => [key, wizard.details.value[key]])
    .filter(([, value]) => value);
  const reply = await aiChat(
    `[SYSTEM] User confirmed section "${section}" with these values: ${JSON.stringify(Object.fromEntries(values))}. If anything looks wrong or incomplete, briefly mention it. Otherwise just say "Looks good!" Keep it under 2 sentences. Do NOT use any tools.`,
  );
  // Silence means approval: a missing reply, one of five characters or fewer, or one with an
  // approving phrase such as 'Looks good!' adds no message.
  if (isSameChat() && reply && reply.length > 5 && !/looks good|great|perfect/iu.test(reply)) {
    say(wizard, 'ai', reply.replaceAll(/```[^]*?```/gu, '').trim());
  }
}

export function confirmSection(wizard: Wizard, section: SectionKey) {
  if (section === 'recipient') takeBankFromRecipient(wizard);
  toast(`${lang('Section confirmed!', 'Sehemu imethibitishwa!')} ${filledCount(wizard)}`);
  // The index moves before say runs, so the message is stamped with the next section and stands
  // above its card. Past the last section next is undefined, and the closing message is used.
  wizard.sectionIndex.value += 1;
  const next = sectionsOf(wizard.documentType.value)[wizard.sectionIndex.value];
  const done = lang(
    'That is everything. Press **Next** to read your document.',
    'Tumemaliza. Bonyeza **Endelea** usome hati yako.',
  );
  say(
    wizard,
    'ai',
    next
      ? lang(`Great! Now let's fill in **${sectionTitle(next)}**:`, `Vizuri! Sasa tujaze **${sectionTitle(next)}**:`)
      : done,
  );
  // Not awaited, so the next card opens at once. A remark is stamped with whichever section is
  // open when it arrives.
  void askForComment(wizard, section);
}

/** Turns free text into field values: by the AI, and by plain rules for whatever it leaves empty. */
export async function tellComposer(wizard: Wizard, text: string) {
  const isSameChat = chatCheck(wizard);
  const fields = fieldsOfWizard(wizard).filter(({ type }) => type !== 'check');
  say(wizard, 'user', text);
  wizard.isThinking.value = true;
  const reply = await aiChat(
    [
      `You are collecting the details of a business document ("${documentTypeOf(wizard.documentType.value)?.name}"). Its fields:`,
      ...fields.map(({ key, label, type = 'text' }) => `- ${key} (${type}): ${label}`),
      'Return ONLY valid JSON of the values that the message states, with dates as YYYY-MM-DD: {"fields":{"key":"value"}}. Do NOT use any tools.',
      `USER MESSAGE: ${text}`,
    ].join('\n'),
  );
  if (!isSameChat()) return;
  wizard.isThinking.value = false;
  // The AI's value wins over the one found by rules. Reading both by the keys of the listed fields
  // discards keys that the AI made up.
  const [answered, extracted] = [recordIn(jsonIn(reply)?.fields), extractDetails(text)];
  const filled = fillEmpty(
    wizard,
    Object.fromEntries(fields.map(({ key }) => [key, textIn(answered[key] || extracted[key])])),
  );
  const labels = fields
    .filter(({ key }) => filled.includes(key))
    .map(({ label, labelSw }) => lang(label, labelSw))
    .join(', ');
  // Used when no field was filled. Without an AI reply the rules may still have found something,
  // and then the filled labels are reported instead.
  const nothing =
    reply === undefined
      ? lang('The AI did not answer. Please fill in the card.', 'AI haijajibu. Tafadhali jaza kadi.')
      : lang(
          'I found nothing new in that. Please fill in the card.',
          'Sijapata jambo jipya hapo. Tafadhali jaza kadi.',
        );
  say(wizard, 'ai', labels ? lang(`I filled in: **${labels}**.`, `Nimejaza: **${labels}**.`) : nothing);
}
