import type { Signal } from '@preact/signals';

export interface ViewOptions {
  title?: string;
  fileName?: string;
  publicUrl?: string;
}

/** One open overlay and the document in it. */
export interface View {
  readonly frame: HTMLIFrameElement;
  readonly title: Signal<string>;
  /** Shown in place of the frame while it is not empty. */
  readonly message: Signal<string>;
  kind: 'html' | 'pdf';
  fileName: string;
  /** Where the same document can be opened from outside this page. */
  publicUrl: string;
  currentUrl: string;
  /** Kept once read, so that showing and saving fetch it only once. */
  pdfBlob?: Blob;
  /** The frame window's own print function, from before the overlay replaced it. */
  nativePrint?: () => void;
  destroyed: boolean;
  titleAdopted: boolean;
  navigate(address: string): Promise<void>;
  showPdf(bytes: Blob, fileName?: string, publicUrl?: string): Promise<void>;
  print(): Promise<void>;
  save(): Promise<void>;
  openInBrowser(): Promise<void>;
  close(): void;
}
