import { Mic } from 'lucide-preact';
import { useEffect, useState } from 'preact/hooks';
import { textDraft } from '#core/drafts/text-draft.ts';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { createRecogniser, type Recogniser } from '#widgets/voice-recorder/speech-recogniser.ts';
import { DRAFT_NAME } from './panel-state.ts';

function startDictation(onEnd: () => void): Recogniser | undefined {
  const recogniser = createRecogniser();
  if (!recogniser) {
    void vxAlert(
      lang('Voice input is not supported in this browser. Try Chrome or Edge.', 'Kivinjari hiki hakitumii sauti.'),
    );
    return undefined;
  }
  recogniser.interimResults = false;
  recogniser.maxAlternatives = 1;
  recogniser.onresult = ({ results }) => {
    const { text } = textDraft(DRAFT_NAME);
    text.value = [text.value, results[0]?.[0]?.transcript].filter(Boolean).join(' ');
  };
  for (const type of ['result', 'error', 'end']) recogniser.addEventListener(type, onEnd);
  recogniser.start();
  return recogniser;
}

/** Dictates into the text box. The user sends it. */
export function VoiceButton() {
  const [listening, setListening] = useState<Recogniser>();
  useEffect(() => () => listening?.stop(), [listening]);
  const stop = () => setListening(undefined);
  return (
    <IconButton
      icon={Mic}
      variant={listening ? 'danger' : 'ghost'}
      label={listening ? lang('Listening...', 'Inasikiliza...') : lang('Voice', 'Sauti')}
      onClick={() => (listening ? stop() : setListening(startDictation(stop)))}
    />
  );
}
