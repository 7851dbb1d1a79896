/*
 * Shows the editable body of a letter and the bar that formats it. Both work on the one
 * EditableBox of the writing: its box ref is the contentEditable element, and the bar sends its
 * commands through it. In the other direction, the browser's selection changes tell the bar which
 * of its switches are on. The box is filled once when it mounts. From then on the browser owns its
 * content, and the handlers here only correct what typing, pasting and clicking leave behind.
 */
import {
  Bold,
  ImagePlus,
  Italic,
  Link,
  List,
  ListOrdered,
  Quote,
  RemoveFormatting,
  Strikethrough,
  TextAlignCenter,
  TextAlignEnd,
  TextAlignStart,
  Underline,
} from 'lucide-preact';
import type { TargetedMouseEvent } from 'preact';
import { useEffect, useLayoutEffect, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { ColourPalette } from '#ui/form/colour/colour-palette.tsx';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { keepFocus } from '#ui/form/options/option-list.tsx';
import type { EditableBox } from '#ui/form/rich-text/editable-box.ts';
import { lastOwnLine } from '../signatures/signature-block.ts';
import { askForLink, LETTER_PICTURE, linkLabel, pickImage, PICTURE_TYPES } from './pictures-and-links.ts';
import type { Writing } from './writing.ts';

/**
 * The command names serve twice, for applying and for asking queryCommandState whether they are
 * on. Labels are functions, so the language is looked up at each render and not once when the
 * module loads.
 */
const SWITCHES = [
  { command: 'bold', icon: Bold, label: () => lang('Bold', 'Nzito') },
  { command: 'italic', icon: Italic, label: () => lang('Italic', 'Mlazo') },
  { command: 'underline', icon: Underline, label: () => lang('Underline', 'Pigia mstari') },
  { command: 'strikeThrough', icon: Strikethrough, label: () => lang('Strike through', 'Kata kwa mstari') },
  { command: 'insertUnorderedList', icon: List, label: () => lang('Bulleted list', 'Orodha ya vitone') },
  { command: 'insertOrderedList', icon: ListOrdered, label: () => lang('Numbered list', 'Orodha ya namba') },
  { command: 'justifyLeft', icon: TextAlignStart, label: () => lang('Align left', 'Panga kushoto') },
  { command: 'justifyCenter', icon: TextAlignCenter, label: () => lang('Centre', 'Panga katikati') },
  { command: 'justifyRight', icon: TextAlignEnd, label: () => lang('Align right', 'Panga kulia') },
];

const CARET_LOSING = new Set(['insertUnorderedList', 'insertOrderedList']);

/** Making a list moves the caret to the start of its line. It is put back, as many characters along. */
function exec(editor: EditableBox, command: string): void {
  const selection = getSelection();
  // Zero means that there is nothing to restore: the command keeps the caret, a range is selected,
  // or the caret is not in text.
  const along =
    CARET_LOSING.has(command) && selection?.isCollapsed && selection.anchorNode instanceof Text
      ? selection.anchorOffset
      : 0;
  editor.apply(command);
  const node = selection?.anchorNode;
  // The selection object is live and now shows where the command left the caret. If it stood at 5
  // and is now at 0, it goes back to 5, or to the end of a text node that has become shorter,
  // because collapse throws on an offset past the end.
  if (along && node instanceof Text && selection?.anchorOffset === 0)
    selection.collapse(node, Math.min(along, node.length));
}

/** The theme's ink and paper must not enter a letter that will be read on white. Both Default and a paste bring them. */
function dropThemeColours(box: HTMLElement): void {
  const theme = getComputedStyle(box);
  const ink = theme.getPropertyValue('--text').trim();
  for (const font of box.querySelectorAll(`font[color="${ink}" i]`)) font.removeAttribute('color');
  // The selector only finds candidates, as the colour may stand anywhere in the style attribute,
  // for instance as a border. The comparison inside then removes it only where this very property
  // has exactly the theme's value.
  for (const property of ['color', 'background-color']) {
    const colour = theme.getPropertyValue(property);
    for (const { style } of box.querySelectorAll<HTMLElement>(`[style*="${colour}"]`)) {
      if (style.getPropertyValue(property) === colour) style.removeProperty(property);
    }
  }
}

/** A click in the space below the letter would put the caret into the signature, which then counts as written into. */
function goOnWriting({ target, currentTarget: letter }: TargetedMouseEvent<HTMLElement>): void {
  const selection = getSelection();
  // Only a click on the box itself counts, not one on an element within it, and a range that was
  // just selected by dragging is left alone.
  const line = target === letter && selection?.isCollapsed ? lastOwnLine(letter) : undefined;
  if (!line) return;
  selection?.selectAllChildren(line);
  // After existing text the caret goes to the end. In an empty line it goes to the start, ahead of
  // a br that may hold the line open.
  if (line.textContent) selection?.collapseToEnd();
  else selection?.collapseToStart();
}

/**
 * The active commands are kept as one joined string and not as an array. An equal string does not
 * cause a render, which matters because selectionchange fires with each move of the caret.
 */
function useActiveCommands(editor: EditableBox) {
  const [active, setActive] = useState('');
  function refresh() {
    // The event is fired for the whole document. Leaving early while the focus is elsewhere keeps
    // the last selection made inside the letter.
    if (document.activeElement !== editor.box.current) return;
    editor.rememberSelection();
    setActive(SWITCHES.flatMap(({ command }) => (document.queryCommandState(command) ? command : [])).join(' '));
  }
  // The listener from the first render stays in place for good, so the editor object must remain
  // the same for as long as the bar is mounted.
  useEffect(() => {
    document.addEventListener('selectionchange', refresh);
    return () => document.removeEventListener('selectionchange', refresh);
  }, []);
  return { active: active.split(' '), refresh };
}

function FormatBar({ writing: { editor, fail } }: { writing: Writing }) {
  const { active, refresh } = useActiveCommands(editor);

  function toggle(command: string) {
    exec(editor, command);
    // Switching bold on at a bare caret need not move the selection, so no event can be relied on
    // to update the buttons.
    refresh();
  }

  async function addLink() {
    // The prompt takes the focus, and the selection with it. It is held before the question and
    // put back after it, even when the answer is null, so that the link lands on the words chosen
    // earlier.
    const selectAgain = editor.holdSelection();
    const address = await askForLink();
    selectAgain();
    if (address) editor.apply('createLink', address);
  }

  async function addPicture(file: File) {
    const picture = await pickImage(file, LETTER_PICTURE);
    if ('html' in picture) editor.insertAtCaret(picture.html);
    else fail(picture.problem);
  }

  return (
    <div
      id="rtBar"
      class="compose-bar"
      role="group"
      aria-label={lang('Formatting', 'Muundo wa maandishi')}
      onMouseDown={keepFocus}
    >
      {SWITCHES.map(({ command, icon, label }) => (
        <IconButton
          icon={icon}
          size="small"
          label={label()}
          aria-pressed={active.includes(command)}
          onClick={() => toggle(command)}
        />
      ))}
      <ColourPalette onPick={editor.paint} />
      <IconButton
        icon={Quote}
        size="small"
        label={lang('Quote', 'Nukuu')}
        onClick={() => editor.apply('formatBlock', 'blockquote')}
      />
      <IconButton icon={Link} size="small" label={linkLabel()} onClick={() => void addLink()} />
      <ChooseFiles accept={PICTURE_TYPES} onFiles={([file]) => file && addPicture(file)}>
        {(open) => (
          <IconButton icon={ImagePlus} size="small" label={lang('Insert picture', 'Weka picha')} onClick={open} />
        )}
      </ChooseFiles>
      <IconButton
        icon={RemoveFormatting}
        size="small"
        label={lang('Clear formatting', 'Ondoa muundo')}
        onClick={() => toggle('removeFormat')}
      />
    </div>
  );
}

export function LetterEditor({ writing, autoFocus }: { writing: Writing; autoFocus: boolean }) {
  const { editor } = writing;
  // A layout effect runs before the browser paints, so the letter does not appear empty first. It
  // must not run again, as that would fill the box over what has been written.
  useLayoutEffect(writing.fillEditor, []);
  // Drops are cancelled, so dragged content cannot get in past the paste handler.
  return (
    <>
      <div
        ref={editor.box}
        id="cBody"
        class="compose-body"
        role="textbox"
        aria-multiline="true"
        aria-label={lang('Message', 'Ujumbe')}
        contentEditable
        autofocus={autoFocus}
        onInput={({ currentTarget }) => dropThemeColours(currentTarget)}
        onPaste={editor.paste}
        onDrop={(event) => event.preventDefault()}
        onClick={goOnWriting}
      />
      <FormatBar writing={writing} />
    </>
  );
}
