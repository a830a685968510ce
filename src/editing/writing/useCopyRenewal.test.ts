import { expect, test } from 'vitest';
import { apiPath } from '../../core/api/apiPath.ts';
import { testId } from '../../offline/testing/workFixtures.ts';
import { listWritten } from './useCopyRenewal.ts';

const [project, object, plan] = [testId('site'), testId('pop'), testId('plan')];

test.each([
  [apiPath`/projects/${project}`, { id: project, name: 'Nord' }, [project]],
  [apiPath`/projects/${project}/edit/Pop/${object}`, { revisionId: null }, [project, object]],
  [apiPath`/projects/${project}/pops/${object}/splice-plans`, { id: plan }, [project, object, plan]],
  [apiPath`/projects/${project}/technical-changes/${plan}/apply`, { id: plan }, []],
])(
  'refreshes the records that a write names, or the whole project after a previewed change: %s',
  (path, answer, recordIds) => {
    expect(listWritten(path, answer)).toEqual(recordIds);
  },
);
