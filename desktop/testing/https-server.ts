import { generateKeyPairSync, sign, X509Certificate } from 'node:crypto';
import { once } from 'node:events';
import type { RequestListener } from 'node:http';
import { Agent, createServer } from 'node:https';

/** One DER value: its tag, its length and its content. */
function der(tag: number, ...parts: Buffer[]): Buffer {
  const content = Buffer.concat(parts);
  const { length } = content;
  const longForm = length < 256 ? [0x81, length] : [0x82, length >> 8, length & 0xff];
  return Buffer.concat([Buffer.from([tag, ...(length < 128 ? [length] : longForm)]), content]);
}

const hex = (digits: string) => Buffer.from(digits, 'hex');
const sequence = (...parts: Buffer[]) => der(0x30, ...parts);
const objectId = (digits: string) => der(0x06, hex(digits));

/** A self-signed certificate for 127.0.0.1. Node can check certificates, but not issue them. */
function makeCertificate(): { key: string | Buffer; cert: string } {
  const { privateKey, publicKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' });
  const version3 = der(0xa0, der(0x02, hex('02')));
  const serialNumber = der(0x02, hex('01'));
  const ecdsaWithSha256 = sequence(objectId('2a8648ce3d040302'));
  const commonName = sequence(der(0x31, sequence(objectId('550403'), der(0x0c, Buffer.from('Release feed')))));
  const validity = sequence(der(0x17, Buffer.from('200101000000Z')), der(0x17, Buffer.from('491231000000Z')));
  const loopbackName = sequence(objectId('551d11'), der(0x04, sequence(der(0x87, hex('7f000001')))));

  const body = sequence(
    version3,
    serialNumber,
    ecdsaWithSha256,
    commonName,
    validity,
    commonName,
    publicKey.export({ type: 'spki', format: 'der' }),
    der(0xa3, sequence(loopbackName)),
  );
  const certificate = sequence(body, ecdsaWithSha256, der(0x03, hex('00'), sign('sha256', body, privateKey)));
  return {
    key: privateKey.export({ type: 'pkcs8', format: 'pem' }),
    cert: new X509Certificate(certificate).toString(),
  };
}

/** An HTTPS server on loopback, and the agent that trusts it. */
export async function startHttpsServer(listener: RequestListener) {
  const certificate = makeCertificate();
  const server = createServer(certificate, listener);
  await once(server.listen(0, '127.0.0.1'), 'listening');
  const address = server.address();
  return {
    url: `https://127.0.0.1:${typeof address === 'object' && address?.port}`,
    agent: new Agent({ ca: certificate.cert }),
    close() {
      server.close();
      server.closeAllConnections();
    },
  };
}
