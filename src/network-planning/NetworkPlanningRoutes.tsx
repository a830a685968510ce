import { Route, Routes, useParams } from 'react-router';
import type { User } from '../core/contracts/accounts.ts';
import { useTexts } from '../translations/useTexts.ts';
import { KvzCablesScreen } from './advanced/KvzCablesScreen.tsx';
import { OwnerPlanScreen } from './advanced/OwnerPlanScreen.tsx';
import { NewCableScreen } from './creation/NewCableScreen.tsx';
import { NewKvzScreen } from './creation/NewKvzScreen.tsx';
import { NewMuffeScreen } from './creation/NewMuffeScreen.tsx';
import { NewPopScreen } from './creation/NewPopScreen.tsx';
import { NewSchachtForm } from './creation/NewSchachtForm.tsx';
import { SimplePlanningScreen } from './simple/SimplePlanningScreen.tsx';
import { SplicePlanningScreen } from './splices/SplicePlanningScreen.tsx';
import { NetworkPlanningScreen } from './steps/NetworkPlanningScreen.tsx';
import { ObjectSavedScreen } from './steps/ObjectSavedScreen.tsx';
import './planning.css';
import './splices/splices.css';

interface Props {
  /** First part of the path below the project. */
  readonly area: 'network-planning' | 'splice-planning';
  readonly user: User;
}

/** The screens of network planning. Only administrators have access. */
export function NetworkPlanningRoutes({ area, user }: Props) {
  const { t } = useTexts();
  const { id = '', '*': place } = useParams();
  // Remounts the screens for each object, so that the state of one object's screen doesn't carry over to the next.
  const ids = place?.match(/[0-9a-f-]{36}/g)?.join('/');
  return (
    <Routes key={`${id}/${ids}`}>
      {area === 'splice-planning' ? (
        <Route path=":kind?/:ownerId?" element={<SplicePlanningScreen />} />
      ) : (
        <>
          <Route path=":step?" element={<NetworkPlanningScreen />} />
          <Route path="schachts/new" element={<NewSchachtForm />} />
          <Route path="kvz/new" element={<NewKvzScreen />} />
          <Route path="popEvs/new" element={<NewPopScreen />} />
          <Route path="muffen/new" element={<NewMuffeScreen />} />
          <Route path="cables/new" element={<NewCableScreen />} />
          <Route path="created/:kind/:ownerId" element={<ObjectSavedScreen />} />
          <Route path="kvz/:ownerId/cables" element={<ObjectSavedScreen kind="kvz" />} />
          <Route path="muffen/:ownerId/plan" element={<OwnerPlanScreen user={user} />} />
          <Route path="popEvs/:ownerId/plan" element={<OwnerPlanScreen user={user} pop />} />
          <Route path="advanced/kvz/:ownerId/cables" element={<KvzCablesScreen />} />
          <Route path="advanced/simple/:kind/:ownerId?" element={<SimplePlanningScreen />} />
        </>
      )}
      <Route path="*" element={<p role="status">{t('notFound')}</p>} />
    </Routes>
  );
}
