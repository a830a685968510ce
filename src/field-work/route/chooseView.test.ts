import { expect, test } from 'vitest';
import { chooseView, type ViewRequest } from './chooseView.ts';

const crew: ViewRequest = {
  path: '/kvz/1',
  role: 'EMPLOYEE',
  isMuffe: false,
  hasServerScreen: true,
  onlineDetails: false,
  fieldWork: false,
};
const admin: ViewRequest = { ...crew, role: 'ADMIN' };
const spliceMap = { isMuffe: true, section: 'splice-map' };

test.each<[string, ViewRequest, 'server' | 'field']>([
  ['crews get the field-work view', crew, 'field'],
  ['crews get the server’s screen if the URL asks for it', { ...crew, onlineDetails: true }, 'server'],
  ['administrators get the server’s screen', admin, 'server'],
  ['administrators get the field-work view if the URL asks for it', { ...admin, fieldWork: true }, 'field'],
  [
    'administrators get the field-work view if there is no server screen',
    { ...admin, hasServerScreen: false },
    'field',
  ],
  [
    'administrators also get the field-work view for the splices of a closure',
    { ...admin, ...spliceMap },
    'field',
  ],
  [
    'administrators get the server’s screen for the splices if the URL asks for it',
    { ...admin, ...spliceMap, onlineDetails: true },
    'server',
  ],
  [
    'crews don’t get the server’s screen for the section with the details',
    { ...crew, section: 'details' },
    'field',
  ],
])('%s', (_, request, view) => {
  expect(chooseView(request).view).toBe(view);
});

test('keeps the chosen view while only the query changes, but not for another path', () => {
  const asField = chooseView({ ...admin, fieldWork: true });
  expect(chooseView(admin, asField).view).toBe('field');
  expect(chooseView({ ...admin, path: '/kvz/2' }, asField).view).toBe('server');
  const asServer = chooseView({ ...crew, onlineDetails: true });
  expect(chooseView(crew, asServer).view).toBe('server');
});
