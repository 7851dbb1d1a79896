/** Everything that the shell needs of the platform under it. The shell's rules live outside it. */
export interface DesktopHost {
  isPackaged: boolean;
  appVersion: string;
  platform: NodeJS.Platform;
  /** Where the pages are served, as `vexla-app://-`. */
  appOrigin: string;
  /** The arguments of this start, among which may be a link. */
  startArguments: string[];
  paths: { userData: string; downloads: string; temp: string; installerWebRoot: string };

  /** False in every copy but the first, which then hears that copy's arguments. */
  takeSingleInstanceLock(onHandOver: (startArguments: string[]) => void): boolean;
  whenReady(): Promise<void>;
  isReady(): boolean;
  /** Aborted when the application quits. */
  quitting: AbortSignal;
  quit(): void;
  restart(): void;
  onUnhandledRejection(listener: (reason: unknown) => void): void;
  registerLinkScheme(scheme: string): void;

  serveAppScheme(answer: (request: Request) => Promise<Response>): void;
  /** A request to the server, through the system's proxy settings. */
  fetch(address: string, init: RequestInit): Promise<Response>;
  /** Answers a page's request on a channel; a thrown error rejects the page's promise. */
  handle(channel: string, answer: (sender: Sender, argument: unknown) => unknown): void;
  /** The same for a request on which the page blocks. */
  handleSync(channel: string, answer: (sender: Sender, argument: unknown) => unknown): void;

  /** Hidden at first. Runs the page-start script in every page that it loads. */
  createMainWindow(events: MainWindowEvents): Promise<MainWindow>;
  /** Sandboxed, without the page-start script, and unable to navigate or to change its title. */
  createDocumentWindow(options: DocumentWindowOptions): Promise<DocumentWindow>;
  createSplashWindow(address: string): { close(): void };
  createTray(onDoubleClick: () => void): void;
  setZoomCommands(commands: { zoomIn(): void; zoomOut(): void; reset(): void }): void;
  primaryDisplay(): Display;

  /** Answers the index of the button chosen; closing the box chooses `cancelId`. */
  showMessageBox(box: MessageBox): Promise<number>;
  showErrorBox(title: string, message: string): void;
  /** Answers nothing when the user cancels. */
  chooseSavePath(dialog: SaveDialog): Promise<string | undefined>;
  openExternal(address: string): Promise<void>;
  /** Answers the system's error text, empty when the file opened. */
  openPath(file: string): Promise<string>;

  /** The system's per-user encryption, where it has one. */
  encryption(): Encryption | undefined;
  installerUpdater: InstallerUpdater;
}

export interface Sender {
  address: string;
  /** The main window's own page, not a frame inside it or another window. */
  isMainPage: boolean;
}

export interface MainWindowEvents {
  /** Answers whether the navigation may go ahead. */
  beforeNavigation(address: string): boolean;
  /** A page asked for a new window, which is always refused. */
  windowRequested(address: string): void;
  pageRendered(): void;
  allowsPermission(permission: string, address: string): boolean;
}

export interface MainWindow {
  load(address: string): Promise<void>;
  reload(): void;
  send(channel: string, message: unknown): void;
  setZoomFactor(factor: number): void;
  openDeveloperTools(): void;
  isDestroyed(): boolean;
  isMinimized(): boolean;
  isVisible(): boolean;
  isFocused(): boolean;
  isAlwaysOnTop(): boolean;
  setAlwaysOnTop(onTop: boolean): void;
  restore(): void;
  show(): void;
  hide(): void;
  focus(): void;
  moveTop(): void;
  flashFrame(flashing: boolean): void;
  onceFocused(listener: () => void): void;
}

export interface DocumentWindowOptions {
  title: string;
  width: number;
  height: number;
  visible: boolean;
}

export interface DocumentWindow {
  loadFile(file: string): Promise<void>;
  setTitle(title: string): void;
  /** Through the system's print dialog, with backgrounds. */
  print(): Promise<{ printed: boolean; reason?: string }>;
  /** With backgrounds, on A4 unless the document names a page size. */
  renderPdf(): Promise<Uint8Array>;
  /** Does nothing when the window is already gone. */
  close(): void;
  onClosed(listener: () => void): void;
}

export interface Display {
  /** In CSS pixels. */
  workAreaWidth: number;
  scaleFactor: number;
}

export interface MessageBox {
  title: string;
  message: string;
  detail: string;
  buttons: string[];
  defaultId: number;
  cancelId: number;
}

export interface SaveDialog {
  title: string;
  defaultPath: string;
  filters: { name: string; extensions: string[] }[];
}

export interface Encryption {
  encrypt(text: string): Buffer;
  decrypt(bytes: Buffer): string;
}

export interface InstallerUpdater {
  checkAndDownload(): Promise<unknown>;
  onDownloaded(listener: (version: string) => void): void;
  /** Runs the installer visibly, and starts the application again after it. */
  quitAndInstall(): void;
}

/** The page-start script's line to the main process. */
export interface PageLink {
  invoke<Answer>(channel: string, argument?: unknown): Promise<Answer>;
  sendSync<Answer>(channel: string, argument?: unknown): Answer;
  on<Message>(channel: string, listener: (message: Message) => void): void;
  /** Publishes a global to the page's own scripts. */
  expose(name: string, value: object): void;
}
