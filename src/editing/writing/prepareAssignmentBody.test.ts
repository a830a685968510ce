import { expect, it } from 'vitest';
import { prepareAssignmentBody } from './prepareAssignmentBody.ts';

const path = '/projects/p/pop-splice-plans/n/assignments';
const prepare = (body: Record<string, unknown>) => prepareAssignmentBody(path, 'POST', body);

it('sends splices as rows if they contain nothing but their position', () => {
  const assignments = [
    { sourceTubeId: 't1', evsId: 'e', cassetteId: 'c', positionId: 'p', note: null, source: null },
    { sourceTubeId: 't2', note: '', source: { sourceDocumentId: null, sourcePage: null } },
  ];
  const body = prepare({ version: 4, deriveDependencies: false, assignments });
  expect(body).toEqual({
    version: 4,
    requestId: expect.stringMatching(/^[0-9a-f-]{36}$/),
    deriveDependencies: false,
    rows: [
      ['t1', 'e', 'c', 'p'],
      ['t2', null, null, null],
    ],
  });
});

it.each([{ note: 'prüfen' }, { source: { sourcePage: 3, sourceDocumentId: null } }])(
  'sends all splices in full if one of them contains %j',
  (detail) => {
    const assignments = [{ sourceTubeId: 't1' }, { sourceTubeId: 't2', ...detail }];
    expect(prepare({ version: 4, assignments })).toMatchObject({
      assignments,
      requestId: expect.any(String),
    });
  },
);

it('keeps the request id when the same write is sent again', () => {
  const body = { version: 4, assignments: [{ sourceTubeId: 't1' }] };
  expect(prepare(body).requestId).toBe(prepare(body).requestId);
});

it('leaves all other bodies unchanged', () => {
  const body = { assignments: [{ sourceTubeId: 't1' }] };
  expect(prepareAssignmentBody(path, 'PUT', body)).toBe(body);
  expect(prepareAssignmentBody('/projects/p/splice-plans/n/assignments', 'POST', body)).toBe(body);
  expect(body).not.toHaveProperty('requestId');
});
