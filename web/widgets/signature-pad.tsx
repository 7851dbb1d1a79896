/*
 * A form field to sign in. Pointer events draw strokes on a canvas, and lifting the pointer stores
 * the whole canvas in the form control as a PNG. Clearing wipes the canvas and the control
 * together, so the two agree.
 */
import { useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { FieldFrame } from '#ui/form/field-frame.tsx';
import type { Binding } from '#ui/form/field.ts';
import { type FieldProps, useControl } from '#ui/form/use-control.ts';
import './signature-pad.css';

/**
 * The drawing's own size in pixels, whatever size the styles give the pad on screen.
 */
const WIDTH = 600;
const HEIGHT = 220;

/** A signature drawn with a finger or a mouse. Holds a PNG data address, or empty text. */
export function SignaturePad(props: FieldProps & Binding<string>) {
  const control = useControl(props);
  const canvas = useRef<HTMLCanvasElement>(null);

  function draw(event: PointerEvent) {
    const pad = canvas.current;
    const pen = pad?.getContext('2d');
    if (!pad || !pen) return;
    // Scales from screen to drawing: on a pad shown 300 wide, an offset of 150 becomes 300.
    const [x, y] = [(event.offsetX * WIDTH) / pad.clientWidth, (event.offsetY * HEIGHT) / pad.clientHeight];
    if (event.type === 'pointerdown') {
      // Keeps the moves coming when the pointer leaves the pad, and marks this pointer as one that
      // is drawing.
      pad.setPointerCapture(event.pointerId);
      pen.beginPath();
      // A tap leaves a dot.
      pen.moveTo(x - 1, y);
    }
    // A mouse that merely hovers has no capture and draws nothing.
    if (!pad.hasPointerCapture(event.pointerId)) return;
    Object.assign(pen, { lineWidth: 3, lineCap: 'round', lineJoin: 'round', strokeStyle: '#111827' });
    pen.lineTo(x, y);
    pen.stroke();
  }

  function clear() {
    canvas.current?.getContext('2d')?.clearRect(0, 0, WIDTH, HEIGHT);
    control.set('');
  }

  const labelAction = (
    <Button variant="link" size="small" onClick={clear}>
      {lang('Clear', 'Futa')}
    </Button>
  );
  return (
    <FieldFrame of={{ wide: true, labelAction, ...props }} control={control} labelFor={false}>
      <canvas
        ref={canvas}
        class="signature-pad"
        role="img"
        aria-label={props.label}
        width={WIDTH}
        height={HEIGHT}
        onPointerDown={draw}
        onPointerMove={draw}
        onPointerUp={(event) => control.set(event.currentTarget.toDataURL('image/png'))}
      />
    </FieldFrame>
  );
}
