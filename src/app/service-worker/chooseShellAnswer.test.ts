import { expect, test } from 'vitest';
import { chooseShellAnswer } from './chooseShellAnswer.ts';

const origin = 'https://field.example';
const shell = new Set(['/assets/index-12345678.js', '/favicon.svg']);

test.each([
  ['a page', 'GET', '/projects/P/kvz/K', 'navigate', 'page'],
  ['a page whose path contains a dot', 'GET', '/projects/P/work.title', 'navigate', 'page'],
  ['a module', 'GET', '/assets/index-12345678.js', 'cors', 'stored file'],
  ['a stored file with a query', 'GET', '/favicon.svg?v=2', 'no-cors', 'stored file'],
  ['a file that isn’t stored', 'GET', '/cmaps/Adobe-Japan1-UCS2.bcmap', 'cors', 'browser'],
  ['a module of another build', 'GET', '/assets/index-87654321.js', 'cors', 'browser'],
  ['the API', 'GET', '/api/auth/me', 'cors', 'browser'],
  ['a download opened as a page', 'GET', '/api/projects/P/map.kmz', 'navigate', 'browser'],
  ['a document', 'GET', '/plans/1.pdf', 'navigate', 'browser'],
  ['a submitted form', 'POST', '/home', 'navigate', 'browser'],
])('chooses how to answer a request for %s', (_, method, path, mode, answer) => {
  expect(chooseShellAnswer({ method, url: origin + path, mode }, origin, shell)).toBe(answer);
});

test('leaves requests to other origins to the browser', () => {
  const request = { method: 'GET', url: 'https://maps.example/favicon.svg', mode: 'no-cors' };
  expect(chooseShellAnswer(request, origin, shell)).toBe('browser');
});
