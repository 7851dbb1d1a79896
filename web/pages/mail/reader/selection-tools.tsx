import { Copy } from 'lucide-preact';
import { useEffect, useRef, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { type Action, MenuList } from '#ui/actions/menu.tsx';
import { Popover } from '#ui/overlay/popover.tsx';
import { present } from '#ui/present.ts';
import { shownPreview } from '../attachments/attachment-jobs.ts';
import { detectRuntime } from '../shell/mail-shell.ts';
import { type Point, toPagePoint } from '../zoom/zoom-view.ts';
import { copyAndTell } from './copy-letter.ts';

const UPDATE_AFTER_MS = 60;

interface SelectionToolsProps {
  host: { readonly current: HTMLElement | null };
  /** The document of the letter's frame, if it has one. */
  framed: Document | undefined;
}

function selectedIn(area: Element): string {
  const selection = area.ownerDocument.getSelection();
  return selection && area.contains(selection.anchorNode) ? selection.toString().trimEnd() : '';
}

function menuActions(area: Element, body: Element, event: MouseEvent): Action[] {
  const text = selectedIn(area);
  const link = [...area.querySelectorAll('a')].find((anchor) => event.composedPath().includes(anchor))?.href;
  return present<Action>([
    !!text && { label: lang('Copy', 'Nakili'), run: () => copyAndTell(text) },
    !!link && { label: lang('Copy link', 'Nakili kiungo'), run: () => copyAndTell(link) },
    { label: lang('Select all', 'Chagua yote'), run: () => body.ownerDocument.getSelection()?.selectAllChildren(body) },
  ]);
}

function ContextMenu({ at, actions, onClose }: { at: Point; actions: Action[]; onClose: () => void }) {
  const anchor = useRef<HTMLSpanElement>(null);
  function choose({ run }: Action) {
    onClose();
    run();
  }
  return (
    <>
      <span ref={anchor} style={{ position: 'fixed', left: `${at.x}px`, top: `${at.y}px` }} />
      <Popover anchor={anchor} onClose={onClose}>
        <MenuList actions={actions} onChoose={choose} onLeave={onClose} />
      </Popover>
    </>
  );
}

/** A Copy chip while text of the letter is selected, and a context menu in the desktop shell, which has none. */
export function SelectionTools({ host, framed }: SelectionToolsProps) {
  const [selected, setSelected] = useState('');
  const [menu, setMenu] = useState<{ at: Point; actions: Action[] }>();
  const closeMenu = () => setMenu(undefined);

  useEffect(() => {
    const areas = present([host.current?.closest<HTMLElement>('.thread-card'), framed?.body]);
    const listening = new AbortController();
    let timer = 0;
    function update() {
      timer = 0;
      setSelected(areas.map(selectedIn).find(Boolean) ?? '');
    }
    function openMenu(area: Element, event: MouseEvent) {
      event.preventDefault();
      const actions = menuActions(area, framed?.body ?? host.current ?? area, event);
      setMenu({ at: toPagePoint(event, area.ownerDocument), actions });
    }
    for (const area of areas) {
      const schedule = () => (timer ||= window.setTimeout(update, UPDATE_AFTER_MS));
      area.ownerDocument.addEventListener('selectionchange', schedule, listening);
      area.addEventListener(
        'pointerdown',
        ({ button }) => button === 0 && area === framed?.body && closeMenu(),
        listening,
      );
      if (detectRuntime() === 'desktop')
        area.addEventListener('contextmenu', (event) => openMenu(area, event), listening);
    }
    update();
    return () => {
      listening.abort();
      clearTimeout(timer);
    };
  }, [framed]);

  function copy() {
    setSelected('');
    return copyAndTell(selected);
  }

  if (menu) return <ContextMenu {...menu} onClose={closeMenu} />;
  if (!selected || shownPreview.value) return null;
  return (
    <Button
      class="vml-sel-copy"
      variant="primary"
      icon={Copy}
      onMouseDown={(event) => event.preventDefault()}
      onClick={copy}
    >
      {lang('Copy selection', 'Nakili ulichochagua')}
    </Button>
  );
}
