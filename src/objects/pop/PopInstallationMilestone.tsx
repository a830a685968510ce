import { useQuery } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { ChecklistItemInput } from '../../core/contracts/kvz.ts';
import { CompletedFold } from '../../core/ui/CompletedFold.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useOpenLines } from '../../core/ui/useOpenLines.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { ToggleSaveCheckbox } from '../ToggleSaveCheckbox.tsx';
import { popMilestoneQuery } from './popMilestoneQuery.ts';

interface Props {
  readonly projectId: string;
  readonly popId: string;
}

/** The checkbox for whether the cables at a POP are installed. */
export function PopInstallationMilestone({ projectId, popId }: Props) {
  const { t } = useTexts();
  const milestone = popMilestoneQuery({ projectId, id: popId });
  const query = useQuery({ ...milestone, refetchInterval: 30_000 });
  const { installationComplete = false, installationVersion = 0 } = query.data ?? {};
  const line = { id: popId, completed: installationComplete };
  const { isOpen, hold } = useOpenLines(query.data ? [line] : [], popId);
  return (
    <section className="panel v-field-milestone" onChange={() => hold(popId)}>
      {query.data && (
        <CompletedFold completed={!isOpen(line)} label={t('work.popInstalled')}>
          <ToggleSaveCheckbox
            label={t('work.popInstalled')}
            checked={installationComplete}
            version={installationVersion}
            changes="workBoard"
            createWrite={(completed, version) =>
              serverWrite<ChecklistItemInput>(
                'PATCH',
                apiPath`/projects/${projectId}/work/Pop/${popId}/milestone`,
                { version, completed },
                searchChange(milestone, (objects) =>
                  objects.some(
                    ({ id, installationComplete }) => id === popId && installationComplete === completed,
                  ),
                ),
              )
            }
          />
        </CompletedFold>
      )}
      <QueryState query={query} />
    </section>
  );
}
