/**
 * What the pages expect of the phone shell. An older shell may lack any optional member.
 * Like the desktop shell, it serves the web bundle itself and passes `/api/` on to the server.
 */

export type Listening<Events> = {
  addListener?: <Name extends keyof Events>(name: Name, listener: (event: Events[Name]) => void) => unknown;
};

export type DownloadedBundle = { id?: string; version?: string; status?: string };
export type InstallResult = { status?: string } | undefined;
export type InstallProgress = { phase?: string; percent?: number };
export type RetrieverStart = { started: boolean; appHash?: string; reason?: string };

export type LocalNotification = {
  id: number;
  title: string;
  body: string;
  schedule?: { at: Date };
  sound?: string;
  channelId?: string;
  extra: unknown;
};

export type PhonePlugins = {
  Preferences?: {
    get: (entry: { key: string }) => Promise<{ value: string | null }>;
    set: (entry: { key: string; value: string }) => Promise<void>;
    remove: (entry: { key: string }) => Promise<void>;
    clear: () => Promise<void>;
  };
  Network?: Listening<{ networkStatusChange: { connected: boolean; connectionType: string } }>;
  App?: Listening<{
    appStateChange: { isActive: boolean };
    backButton: { canGoBack?: boolean };
  }> & {
    getInfo?: () => Promise<{ id?: string; version?: string }>;
    getState?: () => Promise<{ isActive?: boolean }>;
    minimizeApp?: () => Promise<void>;
    exitApp?: () => Promise<void>;
  };
  Browser?: { open: (target: { url: string }) => Promise<void> };
  Downloads?: {
    /** Writes into the phone's public downloads folder. */
    save: (file: { fileName: string; base64: string }) => Promise<{ path?: string }>;
  };
  LocalNotifications?: Listening<{ localNotificationActionPerformed: { notification?: unknown } }> & {
    createChannel?: (channel: { id: string; name: string }) => Promise<void>;
    checkPermissions?: () => Promise<{ display: string }>;
    requestPermissions?: () => Promise<{ display: string }>;
    schedule: (batch: { notifications: LocalNotification[] }) => Promise<unknown>;
    cancel: (batch: { notifications: { id: number }[] }) => Promise<unknown>;
    getPending?: () => Promise<{ notifications: LocalNotification[] }>;
  };
  /** The customer portal's own app has this in place of the general one. */
  PortalPush?: { register: () => Promise<{ token?: string } | undefined> };
  PushNotifications?: Listening<{
    registration: string | { value?: string; token?: string };
    pushNotificationReceived: unknown;
    pushNotificationActionPerformed: unknown;
  }> & {
    requestPermissions?: () => Promise<{ receive?: string } | undefined>;
    register: () => Promise<unknown>;
  };
  VexlaSmsOtp?: Listening<{ smsOtpReceived: { code?: string } | undefined }> & {
    getAppHash?: () => Promise<{ appHash?: string } | undefined>;
    startSmsRetriever?: () => Promise<RetrieverStart | undefined>;
  };
  BundleUpdater?: {
    current: () => Promise<{ bundle?: DownloadedBundle }>;
    list: () => Promise<{ bundles?: DownloadedBundle[] }>;
    download: (offer: { url: string; version: string }) => Promise<DownloadedBundle>;
    /** Takes effect at the next cold start. */
    next: (bundle: { id: string }) => Promise<unknown>;
  };
  VexlaAppUpdate?: Listening<{ downloadProgress: InstallProgress | undefined }> & {
    getInstalledVersion?: () => Promise<{ version?: string }>;
    downloadAndInstall?: (installer: { url: string }) => Promise<InstallResult>;
    openInstaller?: () => Promise<InstallResult>;
  };
};

/** Published as `VexlaShellRuntime` by the phone shell; on the desktop a facade stands in. */
export type ShellRuntime = {
  getPlatform?: () => string;
  isNativePlatform?: () => boolean;
  isPluginAvailable?: (name: string) => boolean;
  plugins?: PhonePlugins;
};
