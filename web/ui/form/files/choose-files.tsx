import type { ComponentChildren } from 'preact';
import { useRef } from 'preact/hooks';

interface ChooseFilesProps {
  id?: string | undefined;
  accept?: string | undefined;
  multiple?: boolean | undefined;
  onFiles: (files: File[]) => unknown;
  /** Draws the button that opens the device's file chooser. */
  children: (open: () => void) => ComponentChildren;
}

export function ChooseFiles({ onFiles, children, ...input }: ChooseFilesProps) {
  const chooser = useRef<HTMLInputElement>(null);

  function take(element: HTMLInputElement) {
    const files = [...(element.files ?? [])];
    // Emptied, so that choosing the same file again counts as a change.
    element.value = '';
    if (files.length > 0) onFiles(files);
  }

  return (
    <>
      {children(() => chooser.current?.click())}
      <input {...input} ref={chooser} type="file" hidden onChange={(event) => take(event.currentTarget)} />
    </>
  );
}
