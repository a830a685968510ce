import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { MemoryRouter } from 'react-router';
import { onTestFinished, vi } from 'vitest';
import { renderForTest } from './renderForTest.ts';

export interface SentRequest {
  /** Method and address, such as "PATCH /api/projects". */
  readonly to: string;
  readonly body: unknown;
}

/**
 * For tests: renders an element with a simulated server. Returns the requests sent to it, except reads, and a
 * function that renders another element in its place.
 */
export function renderWithServer(element: ReactNode, answer: (to: string) => unknown, address = '/') {
  const sent: SentRequest[] = [];
  const fetch = vi.spyOn(window, 'fetch').mockImplementation(async (url, { method = 'GET', body } = {}) => {
    const to = `${method} ${url}`;
    if (method !== 'GET') sent.push({ to, body: JSON.parse(String(body)) });
    const answered = await answer(to);
    return answered instanceof Response ? answered : Response.json(answered);
  });
  onTestFinished(() => fetch.mockRestore());

  const cache = new QueryClient({
    defaultOptions: { queries: { retry: false }, mutations: { gcTime: 100 } },
  });
  const inPage = (content: ReactNode) => (
    <QueryClientProvider client={cache}>
      <MemoryRouter initialEntries={[address]}>{content}</MemoryRouter>
    </QueryClientProvider>
  );
  const show = renderForTest(inPage(element));
  return { sent, show: (next: ReactNode) => show(inPage(next)) };
}
