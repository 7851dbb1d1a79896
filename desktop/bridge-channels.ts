/*
 * Connects the channels that pages call to the functions that do the work. Two tables map channel
 * names to operations, one for requests that a page awaits and one for those on which it blocks,
 * and both are registered behind the same sender check. An operation gets its argument as the page
 * sent it, so checking its shape is left to the operation.
 */
import { DESKTOP_CHANNELS, type HostRuntime } from '#contract/app/desktop-bridge.ts';
import {
  openBytes,
  openOutsideAddress,
  openPdfWindow,
  printHtml,
  saveBytes,
  savePdfFromHtml,
} from './documents/document-operations.ts';
import type { DesktopHost, Sender } from './host/desktop-host.ts';
import { openVaultFile } from './vault-file.ts';
import type { BundleStore } from './web-bundle/bundle-store.ts';
import { isAppAddress } from './window/navigation.ts';

type Operation = (argument: unknown) => unknown;

/** Answers the page-start script. Every channel first checks that one of our own pages is asking. */
export function answerBridgeChannels(host: DesktopHost, bundles: BundleStore, runtime: HostRuntime): void {
  const vault = openVaultFile(host);

  const operations: Record<string, Operation> = {
    [DESKTOP_CHANNELS.printHtml]: (request) => printHtml(host, request),
    [DESKTOP_CHANNELS.savePdfFromHtml]: (request) => savePdfFromHtml(host, request),
    [DESKTOP_CHANNELS.saveBytes]: (request) => saveBytes(host, request),
    [DESKTOP_CHANNELS.openPdfWindow]: (request) => openPdfWindow(host, request),
    [DESKTOP_CHANNELS.openBytes]: (request) => openBytes(host, request),
    [DESKTOP_CHANNELS.openExternal]: (address) => openOutsideAddress(host, address),
    [DESKTOP_CHANNELS.restartOffer]: () => bundles.restartOffer(),
    [DESKTOP_CHANNELS.restart]: () => host.restart(),
  };
  // `handleSync` does not await, so these must return their value directly. The vault's functions
  // are passed on without their object and must not rely on `this`.
  const blockingOperations: Record<string, Operation> = {
    [DESKTOP_CHANNELS.runtime]: () => runtime,
    [DESKTOP_CHANNELS.readVault]: vault.read,
    [DESKTOP_CHANNELS.writeVault]: vault.write,
  };

  // The sender is checked at each call, not once at registration, because a window can have moved
  // to another address since. The error rejects an awaited request; a blocked page gets null.
  const forOwnPages = (operation: Operation) => (sender: Sender, argument: unknown) => {
    if (!sender.isMainPage || !isAppAddress(sender.address, host.appOrigin)) throw new Error('untrusted_sender');
    return operation(argument);
  };

  for (const [channel, operation] of Object.entries(operations)) host.handle(channel, forOwnPages(operation));
  for (const [channel, operation] of Object.entries(blockingOperations)) {
    host.handleSync(channel, forOwnPages(operation));
  }
}
