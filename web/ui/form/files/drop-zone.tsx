import { Upload } from 'lucide-preact';
import type { InputHTMLAttributes } from 'preact';
import { useEffect, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { classNames } from '../../class-names.ts';
import './drop-zone.css';

interface DropZoneProps {
  /** Dropped files come as they are: `accept` only guides the chooser. */
  onFiles: (files: File[]) => void;
  accept?: string | undefined;
  multiple?: boolean | undefined;
  title?: string | undefined;
  note?: string | undefined;
  /** A tall zone, for a step whose whole point is the file. */
  large?: boolean;
  id?: string;
  input?: Pick<InputHTMLAttributes, 'id' | 'disabled'>;
}

export function DropZone({ onFiles, accept, multiple, title, note, large, id, input }: DropZoneProps) {
  const [isOver, setOver] = useState(false);

  function take(list: FileList | null | undefined) {
    const files = [...(list ?? [])].slice(0, multiple ? undefined : 1);
    if (files.length > 0 && !input?.disabled) onFiles(files);
  }

  return (
    <label
      id={id}
      class={classNames('drop-zone', large && 'is-large', isOver && 'over')}
      onDragOver={(event) => {
        event.preventDefault();
        setOver(true);
      }}
      onDragLeave={() => setOver(false)}
      onDrop={(event) => {
        event.preventDefault();
        setOver(false);
        take(event.dataTransfer?.files);
      }}
    >
      <Upload size={large ? 28 : 18} />
      <span>
        <strong>
          {title ?? lang('Drop a file here, or click to choose', 'Dondosha faili hapa, au bofya kuchagua')}
        </strong>
        {note && <small>{note}</small>}
      </span>
      <input
        {...input}
        type="file"
        class="visually-hidden"
        accept={accept}
        multiple={multiple}
        onChange={(event) => {
          take(event.currentTarget.files);
          // Otherwise choosing the same file again, after mending it, would fire nothing.
          event.currentTarget.value = '';
        }}
      />
    </label>
  );
}

/** Takes the pictures that are pasted anywhere on the page while the component lives. */
export function usePastedPictures(onPictures: (files: File[]) => void): void {
  useEffect(() => {
    function takePasted(event: ClipboardEvent) {
      const pictures = [...(event.clipboardData?.files ?? [])].filter(({ type }) => type.startsWith('image/'));
      if (pictures.length === 0) return;
      event.preventDefault();
      onPictures(pictures);
    }
    document.addEventListener('paste', takePasted);
    return () => document.removeEventListener('paste', takePasted);
  }, [onPictures]);
}
