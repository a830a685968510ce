import { useQuery } from '@tanstack/react-query';
import { ChevronRight } from 'lucide-react';
import { useState } from 'react';
import { containsText } from '../../core/display/containsText.ts';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { SearchField } from '../../core/ui/SearchField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { type NamedPoint, type PlanningKind, pointListQuery } from '../planningKinds.ts';

interface Props {
  readonly projectId: string;
  readonly kind: PlanningKind;
  /** Id of the object that is being connected. It can't be selected itself. */
  readonly exceptId?: string;
  readonly onChoose: (id: string) => void;
}

/** Selects one of all cabinets, closures or POPs of a project. */
export function PlanningObjectChooser({ projectId, kind, exceptId, onChoose }: Props) {
  const { t } = useTexts();
  const [search, setSearch] = useState('');
  const query = useQuery(pointListQuery(projectId, kind));
  const points = query.data?.filter(({ id }) => id !== exceptId);
  return (
    <section className="panel">
      <h2>{t(`simplePlanning.choose.${kind}`)}</h2>
      <SearchField value={search} onChange={setSearch} />
      {points && (
        <Points points={findPoints(points, search)} isNarrowed={points.length > 0} onChoose={onChoose} />
      )}
      <QueryState query={query} />
    </section>
  );
}

interface PointsProps extends Pick<Props, 'onChoose'> {
  readonly points: readonly NamedPoint[];
  readonly isNarrowed: boolean;
}

function Points({ points, isNarrowed, onChoose }: PointsProps) {
  if (points.length === 0) return <EmptyState isNarrowed={isNarrowed} />;
  return (
    <ul className="rows point-choices">
      {points.map(({ id, label }) => (
        <li key={id}>
          <button type="button" onClick={() => onChoose(id)}>
            {label}
            <ChevronRight size={20} aria-hidden />
          </button>
        </li>
      ))}
    </ul>
  );
}

function findPoints(points: readonly NamedPoint[], search: string): readonly NamedPoint[] {
  return points.filter(({ label }) => containsText([label], search.trim()));
}
