/*
 * Turns a spoken or typed sentence into values for the form around it. Speech is recorded on the
 * live stage, encoded and sent with its words; a typed note goes as text alone. Both meet in fill,
 * which sends the request, cleans the reply, lets edits made meanwhile win and hands the fields
 * over through onFields. A reply may carry a question, and its answer goes round again with the
 * form's current fields. The stage signal bars a second start while one run is listening or
 * filling.
 */
import { useSignal } from '@preact/signals';
import { Mic, Sparkles } from 'lucide-preact';
import type { DictatedFields, DictationKind, DictationRequest } from '#contract/attorneys/field-log/field-log.ts';
import type { ReplyOf } from '#contract/requests.ts';
import { blobToBase64 } from '#core/files/base64.ts';
import { lang, language } from '#core/language.ts';
import { type Failure, failureText, isPassing } from '#core/requests/request.ts';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import type { Field } from '#ui/form/field.ts';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { useDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { canRecord } from '#widgets/voice-recorder/take.ts';
import { clients, firm, matters } from '../firm-data.ts';
import { clientName, clientsById } from '../labels/record-names.ts';
import { filledFields } from './filled-fields.ts';
import { recordSpeech, useVolumeKey } from './live-stage.tsx';
import './dictation.css';

/**
 * Caps each list of the catalog by itself: at most 200 matters and 200 clients.
 */
const CATALOG_SIZE = 200;

type Filled = ReplyOf<'POST /attorneys/dictation/fill'>;

interface DictationProps {
  formKind: DictationKind;
  matterId: string;
  /** Where a form keeps the typed note with its draft. */
  note?: Field<string>;
  /** Tells the drafts apart that its form can hold in turn. */
  draftId?: Field<string>;
  /** What the form holds, for a follow-up question. */
  current: () => DictatedFields;
  onFields: (fields: DictatedFields, isFirstFill: boolean) => void;
}

/**
 * The part of the request that differs between a recording, a note and a follow-up; askToFill adds
 * the rest.
 */
type Said = Pick<DictationRequest, 'transcript' | 'audioBase64' | 'audioMimeType' | 'currentFields'>;

const failedText = () =>
  lang(
    'Could not fill from speech. Type the note and try again.',
    'Imeshindwa kujaza kwa sauti. Andika maelezo ujaribu tena.',
  );

function friendlyDictationError(failure: Failure): string {
  const { error = '', message } = failure.data;
  // A lone code such as "model_timeout", with no message beside it, would mean nothing to the
  // reader, so it gets the general text. The named codes below are spread after it and win.
  const isBareCode = !message && /^[a-z\d_]+$/.test(error);
  return failureText(failure, {
    fallback: failedText(),
    codes: {
      ...(isBareCode && { [error]: failedText() }),
      dictation_transcript_or_audio_required: lang(
        'Nothing captured. Try again, or type what you did.',
        'Hakuna kilichonaswa. Jaribu tena, au andika ulichofanya.',
      ),
      dictation_audio_unsupported: lang(
        'This firm’s AI cannot hear recordings yet. Type what you did, then Fill from the note.',
        'AI ya kampuni hii bado haisikii sauti. Andika ulichofanya, kisha Jaza kutoka maelezo.',
      ),
      dictation_audio_too_large: lang(
        'Recording was too long. Try a shorter clip, or type what you did.',
        'Rekodi ilikuwa ndefu mno. Jaribu fupi zaidi, au andika ulichofanya.',
      ),
      dictation_form_kind_required: failedText(),
    },
  });
}

async function askToFill({ formKind, matterId, current }: DictationProps, said: Said) {
  // Both lists are awaited because the catalog and the case's title are read from them straight
  // after. A list without data counts as empty.
  await Promise.all([matters.load(), clients.load()]);
  const matter = matters.data?.find((one) => one.matterId === matterId);
  // Applied after the cut, so entries lacking an id or a label are not replaced by later ones.
  const isNamed = ({ id, label }: { id: string; label: string }) => id && label;
  const catalog = {
    matters: (matters.data ?? [])
      .slice(0, CATALOG_SIZE)
      .map((one) => ({ id: one.matterId, label: `${one.matterNo ?? ''} ${one.title}`.trim(), clientId: one.clientId }))
      .filter(isNamed),
    clients: (clients.data ?? [])
      .slice(0, CATALOG_SIZE)
      .map((one) => ({ id: one.clientId, label: clientName(one) }))
      .filter(isNamed),
  };
  // An empty or zero rate goes out as undefined, and a case that is not in the list gives an empty
  // title.
  const context = {
    matterTitle: matter?.title ?? '',
    clientName: clientName(clientsById.value.get(matter?.clientId ?? '')),
    defaultRateTzs: current().rateSnapshot || undefined,
    locale: language.value,
  };
  return firm.call('POST /attorneys/dictation/fill', {
    body: { ...said, formKind, matterId: matterId || undefined, context, catalog },
  });
}

/** Leaves out what the form has no answer to yet: an empty text, no number, an unticked box. */
const answered = (fields: DictatedFields): DictatedFields =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value));

/** What the person changed while the AI worked, which stands. A client and a case go together. */
function changedSince(before: DictatedFields, now: DictatedFields): DictatedFields {
  const asked = new Map(Object.entries(before));
  const changed = Object.entries(now).filter(([name, value]) => value !== asked.get(name));
  const { clientId, matterId } = now;
  // If only matterId went from m1 to m2, the unchanged clientId is laid over the answer as well,
  // so the AI's client cannot end up beside the person's case.
  const isOtherCase = changed.some(([name]) => name === 'clientId' || name === 'matterId');
  return { ...Object.fromEntries(changed), ...(isOtherCase && { clientId, matterId }) };
}

/** Fills its form from a spoken or typed sentence. */
export function Dictation(props: DictationProps) {
  const ownNote = useSignal('');
  // Without a field from the form, the note lives in this component and goes when it unmounts.
  const note = props.note ?? ownNote;
  const stage = useSignal<'idle' | 'listening' | 'filling'>('idle');
  const status = useSignal<{ text: string; tone: Tone; unheard?: Said }>();
  // Replaces the whole status, so an earlier unheard recording and its retry button go with the
  // old message.
  const tell = (text: string, tone: Tone = 'danger') => void (status.value = { text, tone });
  const dialog = useDialog();

  async function fill(said: Said): Promise<void> {
    // Both are taken before the request: asked tells later whether the form still holds the same
    // draft, and before shows which fields were edited during the wait.
    const asked = props.draftId?.value;
    const before = props.current();
    stage.value = 'filling';
    tell(lang('AI is filling the form…', 'AI inajaza fomu…'), 'info');
    const result = await askToFill(props, said);
    stage.value = 'idle';
    // While the AI worked the dialog may have closed or the form moved on to another draft. The
    // answer would then land in the wrong record, so it is dropped.
    if (!dialog.isOpen() || props.draftId?.value !== asked) return undefined;
    if (!result.ok) {
      // A recording exists nowhere else, so it can be sent again.
      const unheard = said.audioBase64 && isPassing(result) ? said : undefined;
      status.value = { text: friendlyDictationError(result), tone: 'danger', ...(unheard && { unheard }) };
      return undefined;
    }
    // The later spread wins: if the AI answers the purpose "Call" but "Visit" was typed meanwhile,
    // the form gets "Visit".
    const fields = { ...filledFields(result.data.fields ?? {}), ...changedSince(before, props.current()) };
    return useAnswer({ ...result.data, fields }, true);
  }

  // Calls itself again for as long as replies bring a question and the person answers it. isFirst
  // is true only for the reply to fill.
  async function useAnswer({ fields = {}, question, sandboxNote = '' }: Filled, isFirst: boolean): Promise<void> {
    // Follow-up replies reach this point uncleaned. Values that fill has cleaned already come
    // through a second pass the same.
    props.onFields(filledFields(fields), isFirst);
    tell(
      `${lang('Filled in. Check it before saving.', 'Imejazwa. Ikague kabla ya kuhifadhi.')} ${sandboxNote}`,
      'success',
    );
    if (!question) return;
    const more = await askAndSend({
      question,
      // current() is read when the follow-up is sent, so edits made since the fill go along.
      request: (transcript) => askToFill(props, { transcript, currentFields: answered(props.current()) }),
      failure: friendlyDictationError,
    });
    if (more) await useAnswer(more.data, false);
  }

  async function speak(): Promise<void> {
    // The volume key calls this directly, past the disabled button, so the stage is checked here
    // too.
    if (stage.value !== 'idle' || !canRecord()) return;
    stage.value = 'listening';
    const spoken = await recordSpeech();
    stage.value = 'idle';
    if (!spoken) return tell(lang('Dictation cancelled.', 'Imla imeghairiwa.'), 'info');
    if (spoken === 'no-microphone')
      return tell(
        lang('The microphone could not be opened. Type what you did.', 'Maikrofoni haikufunguka. Andika ulichofanya.'),
      );
    // A failed encoding becomes undefined, which ends the run with the general message before
    // anything is sent.
    const audioBase64 = await blobToBase64(spoken.recording).catch(() => undefined);
    if (audioBase64 === undefined) return tell(failedText());
    // Recognised words replace the note, so they can be corrected and filled from again. Without
    // any, what was typed stays.
    if (spoken.words) note.value = spoken.words;
    await fill({ transcript: spoken.words, audioBase64, audioMimeType: spoken.recording.type });
  }

  function fillFromNote({ currentTarget }: { currentTarget: Element }) {
    const transcript = note.value.trim();
    if (transcript) return fill({ transcript });
    // With nothing typed, focus moves to the note. It is found through the class on the Stack
    // below, so the two names must match.
    currentTarget.closest('.dictation')?.querySelector('textarea')?.focus();
    return tell(lang('Type what you did, then fill.', 'Andika ulichofanya, kisha jaza.'));
  }

  useVolumeKey('AudioVolumeUp', speak);
  const isBusy = stage.value !== 'idle';
  const unheard = status.value?.unheard;
  return (
    <Stack gap="small" class="dictation">
      <TextAreaField
        rows={2}
        field={note}
        label={lang('Say or type what you did', 'Sema au andika ulichofanya')}
        placeholder={lang('One plain sentence is enough.', 'Sentensi moja inatosha.')}
      />
      <Row>
        {canRecord() && (
          <Button icon={Mic} disabled={isBusy} title={lang('Tap to start', 'Gusa kuanza')} onClick={() => void speak()}>
            {lang('Speak what you did', 'Sema ulichofanya')}
          </Button>
        )}
        <Button icon={Sparkles} disabled={isBusy} onClick={fillFromNote}>
          {lang('Fill from the note', 'Jaza kutoka maelezo')}
        </Button>
      </Row>
      {status.value && (
        <Notice
          tone={status.value.tone}
          actions={unheard && <Button onClick={() => fill(unheard)}>{WORDS.retry()}</Button>}
        >
          {status.value.text}
        </Notice>
      )}
    </Stack>
  );
}
