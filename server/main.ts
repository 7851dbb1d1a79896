import { readServerSettings } from './server-settings.ts';
import { startServer } from './start-server.ts';

try {
  const { url } = await startServer(readServerSettings(process.env));
  console.log(`Vexla Business is served at ${url}`);
} catch (failure) {
  console.error(failure instanceof Error ? failure.message : failure);
  process.exitCode = 1;
}
