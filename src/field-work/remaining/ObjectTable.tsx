import { ChevronRight } from 'lucide-react';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { DataTable } from '../../core/ui/DataTable.tsx';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { ObjectName, ObjectProgress, ObjectStatus } from './ObjectFacts.tsx';
import { ObjectLink } from './ObjectLink.tsx';
import type { ObjectListProps } from './ObjectListProps.ts';
import { ObjectWarnings } from './ObjectWarnings.tsx';

export function ObjectTable({ rows, projectId, attention, linkTo, onOpen }: ObjectListProps) {
  const { t } = useTexts();
  if (rows.length === 0) return null;
  return (
    <DataTable
      rows={rows.map((work) => ({ id: work.object.id, work }))}
      onOpen={({ work }) => onOpen(work.object)}
      columns={[
        {
          label: t('remaining.identifier'),
          render: ({ work }) => (
            <ObjectLink object={work.object} linkTo={linkTo} onOpen={onOpen}>
              <ObjectName {...work} />
            </ObjectLink>
          ),
        },
        { label: t('address'), render: ({ work }) => cleanLabel(work.object.address, '—') },
        { label: t('status'), render: ({ work }) => <ObjectStatus work={work} /> },
        {
          label: t('remaining.objectProgress'),
          render: ({ work }) => <ObjectProgress progress={work.object.progress} />,
        },
        {
          label: t('remaining.warnings'),
          render: ({ work }) => <ObjectWarnings work={work} projectId={projectId} attention={attention} />,
        },
        {
          label: t('work.openTask'),
          render: ({ work }) => (
            <IconButton icon={ChevronRight} label={t('work.openTask')} onPress={() => onOpen(work.object)} />
          ),
        },
      ]}
    />
  );
}
