/*
 * Shows the live camera while it is on, and otherwise a button that starts it. The state belongs
 * to the caller: this code only asks for a change through a callback. Leaving 'on' unmounts the
 * live part, and its cleanup stops the reader and frees the camera.
 */
import { useSignal } from '@preact/signals';
import { Camera, CameraOff, Flashlight } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import type { CardRead } from '#contract/solvane/card-number.ts';
import { lang, language } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { openReader } from './camera-reader.ts';

const IDLE_MS = 90_000;
const TORCH_CHECK_MS = 1500;

export type CameraState = 'on' | 'off' | 'idle';

interface GateCameraProps {
  state: CameraState;
  onState: (state: CameraState) => void;
  onDetect: (read: CardRead) => void;
}

function LiveCamera({ onState, onDetect }: GateCameraProps) {
  const container = useRef<HTMLDivElement>(null);
  const switchTorch = useSignal<() => Promise<boolean>>();
  const torchTaps = useSignal(0);

  // Runs once per mount, so the reader keeps the language and the callback of the first render.
  useEffect(() => {
    if (!container.current) return undefined;
    const reader = openReader({ container: container.current, lang: language.peek(), onDetect });
    // The torch is known only once the stream runs, so it is looked up after a delay, and once. A
    // camera that starts later than that shows no torch button.
    const torchCheck = setTimeout(
      () => (switchTorch.value = reader.hasTorch() ? reader.torch : undefined),
      TORCH_CHECK_MS,
    );
    return () => {
      clearTimeout(torchCheck);
      reader.stop();
    };
  }, []);

  // Unmounting clears the timer, and each torch tap starts it anew, so the camera goes idle 90
  // seconds after the last sign of use.
  useEffect(() => {
    const idle = setTimeout(() => onState('idle'), IDLE_MS);
    return () => clearTimeout(idle);
  }, [torchTaps.value]);

  function tapTorch() {
    torchTaps.value += 1;
    return switchTorch.value?.();
  }

  return (
    <>
      <div ref={container} class="gate-camera" />
      <Row justify="center">
        <Button id="hgCamOff" icon={CameraOff} onClick={() => onState('off')}>
          {lang('Camera off', 'Zima kamera')}
        </Button>
        {switchTorch.value && (
          <Button id="hgTorch" icon={Flashlight} onClick={tapTorch}>
            {lang('Torch', 'Tochi')}
          </Button>
        )}
      </Row>
    </>
  );
}

export function GateCamera(props: GateCameraProps) {
  if (props.state === 'on') return <LiveCamera {...props} />;
  return (
    <button type="button" class="gate-camera-start" onClick={() => props.onState('on')}>
      <Camera size={24} aria-hidden="true" />
      {props.state === 'idle'
        ? lang(
            'The camera turned itself off after 90 seconds with no card. Tap to turn it on again.',
            'Kamera ilijizima baada ya dakika moja na nusu bila kadi. Bonyeza kuiwasha tena.',
          )
        : lang('Scan a card', 'Soma kadi kwa kamera')}
    </button>
  );
}
