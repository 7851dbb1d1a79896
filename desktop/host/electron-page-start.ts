/*
 * Gives `startPage` its line to the main process through Electron's IPC; listeners receive the
 * message alone, without Electron's event object.
 */
import { contextBridge, ipcRenderer } from 'electron';
import { startPage } from '../page/start-page.ts';

startPage({
  invoke: (channel, argument) => ipcRenderer.invoke(channel, argument),
  sendSync: (channel, argument) => ipcRenderer.sendSync(channel, argument),
  on: (channel, listener) => ipcRenderer.on(channel, (_event, message) => listener(message)),
  expose: (name, value) => contextBridge.exposeInMainWorld(name, value),
});
