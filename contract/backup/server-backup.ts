/**
 * Describes one backup; its `filename` fills the download route's `:filename`.
 */
export interface ServerBackup {
  filename: string;
  createdAt: string;
  size: number;
}
