/*
 * Sends Health's kept writes with `refusalText` for the wording; the bare imports must stay, since
 * loading them registers the writes.
 */
import type { QueryClient } from '@tanstack/react-query';
import { sendKeptWrites } from '#/api/keptWrites.ts';
// These files register their `keptWrite`s.
import './feelings/client.ts';
import './feelings/drawing/stretchSaver.ts';
import './medicines/client.ts';
import { refusalText } from './saveErrorText.ts';

export const sendHealthWrites = (cache: QueryClient) => sendKeptWrites(cache, refusalText);
