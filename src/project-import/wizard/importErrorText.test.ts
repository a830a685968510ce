import { QueryClient } from '@tanstack/react-query';
import { expect, it, vi } from 'vitest';
import { ApiError } from '../../core/api/ApiError.ts';
import { engineeringFetch, suggestEvs } from './engineeringClient.ts';
import { importErrorText } from './importErrorText.ts';

const stale = 'Der Entwurf wurde zwischenzeitlich geändert.';
const general = 'Die Anfrage konnte nicht verarbeitet werden.';

it.each([
  ['the message of the service', { code: 'EVS_NOT_FOUND', message: 'EVS 7 fehlt.' }, 'EVS 7 fehlt.'],
  ['the text for the code if there is no message', { code: 'REVIEW_REVISION_STALE', message: '' }, stale],
  ['the code if there is no text for it', { code: 'SOMETHING_NEW' }, 'SOMETHING_NEW'],
])('after a refusal, shows %s', async (_, body, expected) => {
  vi.spyOn(globalThis, 'fetch').mockResolvedValue(Response.json(body, { status: 409 }));
  const { write } = suggestEvs('import-1', 'cable-1');
  const error = await engineeringFetch(new QueryClient(), write).catch((reason: unknown) => reason);
  expect(importErrorText(error)).toContain(expected);
});

it('shows a general text for any other error', () => {
  expect(importErrorText(new ApiError(409, 'REVIEW_REVISION_STALE'))).toBe(general);
});
