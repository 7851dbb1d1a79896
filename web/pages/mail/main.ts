/*
 * Starts the mail page and passes a failed start to reportError.
 */
import { startMail } from './start-mail.tsx';

startMail().catch(reportError);
