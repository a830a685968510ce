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
  ['crews work from the device', crew, 'field'],
  ['unless they ask for the server’s details', { ...crew, onlineDetails: true }, 'server'],
  ['administrators see the server’s screen', admin, 'server'],
  ['unless they ask for field work', { ...admin, fieldWork: true }, 'field'],
  ['or there is none', { ...admin, hasServerScreen: false }, 'field'],
  ['splices are everybody’s field work', { ...admin, ...spliceMap }, 'field'],
  ['but for the details of their plan', { ...admin, ...spliceMap, onlineDetails: true }, 'server'],
  ['crews get no details', { ...crew, section: 'details' }, 'field'],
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
