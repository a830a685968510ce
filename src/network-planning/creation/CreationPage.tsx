import type { ReactNode } from 'react';
import { useParams } from 'react-router';
import type { TextKey } from '../../translations/translate.ts';
import { PlanningHead } from '../PlanningHead.tsx';
import type { PlanningKind } from '../planningKinds.ts';
import './creation.css';

interface Props {
  readonly title: TextKey;
  /** The list that the back link opens. */
  readonly list: PlanningKind | 'cables';
  readonly children: ReactNode;
}

/** Layout of the forms that add an object or a cable to the network. */
export function CreationPage({ title, list, children }: Props) {
  const { id = '' } = useParams();
  return (
    <>
      <PlanningHead
        projectId={id}
        step={list === 'cables' ? 2 : 1}
        back={`/network-planning/${list}`}
        title={title}
      />
      <section className="panel">{children}</section>
    </>
  );
}
