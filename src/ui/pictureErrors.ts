/*
 * Decides whether a failed picture is worth a report, by the text of its error alone. A message is
 * expected if it equals a known text or contains one of a few telling parts. Texts that name a
 * host are built from the configured one, so the same failure at another host is still reported.
 */
import { HOSTS } from '@/platform/hosts';

const resizer = new URL(HOSTS.pixmill).host;

/**
 * Built once with straight and once with curly quotes, since the lookup compares character by
 * character.
 */
const BAD_CERTIFICATE = (quotedHost: string) =>
  `The certificate for this server is invalid. You might be connecting to a server that is pretending to be ${quotedHost} which could put your confidential information at risk.`;

/** What bad connections and removed downloads lead to, in the systems' own words. Nobody could act on a report. */
const EXPECTED = new Set([
  'A data connection cannot be established since a call is currently active.',
  'A data connection is not currently allowed.',
  'A server with the specified hostname could not be found.',
  'An SSL error has occurred and a secure connection to the server cannot be made.',
  'bad URL',
  'cancelled',
  'cannot parse response',
  'Chain validation failed',
  'Connection closed by peer',
  'connection closed',
  'Connection reset',
  'Could not connect to the server.',
  'Failed to authenticate with proxy',
  'Host unreachable',
  'International roaming is currently off.',
  'java.security.cert.CertPathValidatorException: Trust anchor for certification path not found.',
  'Software caused connection abort',
  BAD_CERTIFICATE(`"${resizer}"`),
  BAD_CERTIFICATE(`“${resizer}”`),
  'The file "thumbnail.jpg" couldn’t be opened because there is no such file.',
  'The file “thumbnail.jpg” couldn’t be opened because there is no such file.',
  'The Internet connection appears to be offline.',
  'The network connection was lost.',
  'The operation couldn’t be completed. (kCFErrorDomainCFNetwork error 310.)',
  'The operation couldn’t be completed. Bad file descriptor',
  'The operation couldn’t be completed. No such file or directory',
  'The request timed out.',
  `Unable to resolve host "${resizer}": No address associated with hostname`,
]);

/**
 * For messages whose remainder varies: "Failed to connect to" and the host also matches when an IP
 * address and a port follow.
 */
const EXPECTED_PARTS = [
  `Failed to connect to ${resizer}`,
  'Pool hard cap violation?',
  'I/O error during system call',
  `Hostname ${resizer} not verified`,
];

export function isExpectedPictureError(message: string): boolean {
  // Both checks heed case and punctuation, so a known text with one more full stop is no longer
  // expected.
  return EXPECTED.has(message) || EXPECTED_PARTS.some((part) => message.includes(part));
}
