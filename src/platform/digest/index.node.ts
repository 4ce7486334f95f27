/*
 * Hashes with Node's own crypto: SHA-256 as 64 lowercase hex digits.
 */
import { createHash } from 'node:crypto';

export const digest = async (text: string): Promise<string> => createHash('sha256').update(text).digest('hex');
