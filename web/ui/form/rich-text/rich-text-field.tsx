import { Baseline, Bold, Italic, RemoveFormatting, type LucideIcon } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { sanitizeRichTextHtml } from '#core/outside-text/sanitise.ts';
import { IconButton } from '../../actions/button.tsx';
import { FieldFrame, groupAttributes } from '../field-frame.tsx';
import type { Binding } from '../field.ts';
import { useControl, type FieldProps } from '../use-control.ts';
import { useEditableBox } from './editable-box.ts';
import './rich-text-field.css';

export interface RichTextTool {
  icon: LucideIcon;
  label: string;
  /** An editing command of the web view. */
  command: string;
  /** The command's argument, or a function that asks for it and may answer null. */
  argument?: string | (() => Promise<string | null>);
}

export interface RichTextHandle {
  selectedHtml: () => string;
  /** Answers how to insert, later, in place of what is selected now. That answers false once the field has gone. */
  holdPlace: () => (html: string) => boolean;
}

export interface RichTextProps extends FieldProps {
  /** For a screen that works on the selection. */
  handle?: { current: RichTextHandle | null };
  /** Takes a picture that is pasted or dropped. */
  onPicture?: (file: File) => unknown;
  placeholder?: string;
  /** Replaces the bold, italic and colour sanitiser, for a box with further rules or `tools`. */
  sanitise?: (html: string) => string;
  tools?: readonly RichTextTool[];
  /** Stands in for the plain colour chooser. It gets the way to colour the selection; no colour means the default. */
  colourTools?: (paint: (command: string, colour: string) => void) => ComponentChildren;
}

/** Formatted text. Whatever is typed, pasted or stored, the field holds it sanitised. */
export function RichTextField(props: RichTextProps & Binding<string>) {
  const { sanitise = sanitizeRichTextHtml, disabled } = props;
  const control = useControl(props);
  const editor = useEditableBox(sanitise);
  const { box, apply, rememberSelection } = editor;
  const shown = useRef<string>(undefined);

  // Refilling the box on its own edits would throw the caret to the start.
  useLayoutEffect(() => {
    if (control.value !== shown.current) editor.fill(control.value);
    shown.current = control.value;
  }, [control.value]);

  function publish() {
    shown.current = editor.read();
    if (shown.current !== control.value) control.set(shown.current);
  }

  function holdPlace() {
    const insert = editor.holdPlace();
    return (html: string) => {
      const isInserted = insert(html);
      if (isInserted) publish();
      return isInserted;
    };
  }
  if (props.handle) props.handle.current = { selectedHtml: editor.selectedHtml, holdPlace };

  function takesPicture(event: Event, data: DataTransfer | null): boolean {
    const picture = [...(data?.files ?? [])].find(({ type }) => type.startsWith('image/'));
    event.preventDefault();
    if (!picture || !props.onPicture) return false;
    rememberSelection();
    props.onPicture(picture);
    return true;
  }

  async function runTool({ command, argument }: RichTextTool) {
    if (typeof argument !== 'function') return apply(command, argument);
    const selectAgain = editor.holdSelection();
    const given = await argument();
    selectAgain();
    if (given !== null) apply(command, given);
  }

  function tidy(event: FocusEvent) {
    rememberSelection();
    const staysInField = event.relatedTarget instanceof Node && control.frame.current?.contains(event.relatedTarget);
    if (!staysInField && !props.tools) editor.fill(shown.current ?? '');
  }

  const tools: RichTextTool[] = [
    { icon: Bold, label: lang('Bold', 'Nzito'), command: 'bold' },
    { icon: Italic, label: lang('Italic', 'Mlazo'), command: 'italic' },
    ...(props.tools ?? []),
    { icon: RemoveFormatting, label: lang('Clear formatting', 'Ondoa muundo'), command: 'removeFormat' },
  ];

  return (
    <FieldFrame of={{ wide: true, ...props }} control={control} labelFor={false}>
      <div class="input-box rich-text">
        <div
          {...groupAttributes(props, control)}
          ref={box}
          class="rich-text-content"
          role="textbox"
          aria-multiline="true"
          aria-invalid={control.attributes['aria-invalid']}
          contentEditable={!disabled}
          data-placeholder={props.placeholder}
          onInput={() => {
            publish();
            rememberSelection();
          }}
          onKeyUp={rememberSelection}
          onMouseUp={rememberSelection}
          onPaste={(event) => takesPicture(event, event.clipboardData) || editor.paste(event)}
          onDrop={(event) => takesPicture(event, event.dataTransfer)}
          onBlur={tidy}
        />
        <div class="rich-text-tools" hidden={disabled}>
          {tools.map((tool) => (
            <IconButton
              icon={tool.icon}
              size="small"
              label={tool.label}
              onMouseDown={(event) => event.preventDefault()}
              onClick={() => void runTool(tool)}
            />
          ))}
          {props.colourTools?.(editor.paint) ?? (
            <label class="rich-text-colour" title={lang('Text colour', 'Rangi ya maandishi')}>
              <Baseline size={16} />
              <input
                type="color"
                aria-label={lang('Text colour', 'Rangi ya maandishi')}
                onChange={(event) => apply('foreColor', event.currentTarget.value)}
              />
            </label>
          )}
        </div>
      </div>
    </FieldFrame>
  );
}
