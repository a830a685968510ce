/*
 * Lets the user lay a cable between two network points, with the start optionally taken from the
 * query string. The form's values hold the cable's own fields together with both points. Each
 * render derives a route from the two points, and saving passes the validated input and that route
 * to `lay`. Until a route exists, the form can't be saved.
 */
import { Link, useNavigate, useParams, useSearchParams } from 'react-router';
import { Created } from '../../core/contracts/created.ts';
import { EndpointType } from '../../core/contracts/enumerations.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { type CableFieldsBut, fibreCountLimits, USUAL_FIBRE_COUNT } from '../../editing/cables/cableForm.ts';
import { SecondCableNote } from '../../editing/cables/SecondCableNote.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { objectRoute } from '../../editing/objectRoute.ts';
import { ObjectTypePicker } from '../../editing/pickers/ObjectTypePicker.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { endpointTypes } from '../planningKinds.ts';
import { CableLookFields } from './CableLookFields.tsx';
import { CreationPage } from './CreationPage.tsx';
import {
  CableLook,
  type NetworkPoint,
  routeCable,
  useNetworkCable,
  usualFibreCounts,
} from './useNetworkCable.ts';

/** Query parameters that preselect the object where the cable starts. */
const starts = [
  { name: 'kvz', type: 'KVZ', kind: 'kvz' },
  { name: 'pop', type: 'POP', kind: 'popEvs' },
  { name: 'muffe', type: 'MUFFE', kind: 'muffen' },
] as const;

/**
 * Annotating the initial values with this type lets both points later take any type that
 * `NetworkPoint` allows. Without it, the `type` of the target would be inferred as a plain string.
 */
interface Points {
  readonly source: NetworkPoint;
  readonly target: NetworkPoint;
}

/** Form that lays a cable between two points of the network. */
export function NewCableScreen() {
  const { t } = useTexts();
  const navigate = useNavigate();
  const { id: projectId = '' } = useParams();
  const [address] = useSearchParams();
  // The order of `starts` decides if several parameters are present: `?pop=5&kvz=7` starts at the
  // KVZ 7. A parameter with an empty value counts as absent, because `get` then returns a falsy
  // string.
  const start = starts.find(({ name }) => address.get(name));
  const startId = address.get(start?.name ?? '') ?? '';
  const project = `/projects/${projectId}`;

  const { write, lay } = useNetworkCable(projectId);
  const look = {
    cableDesignation: '',
    rezizCount: USUAL_FIBRE_COUNT,
    cableColor: '',
    cableNote: '',
  } satisfies CableFieldsBut<'fibersPerTube' | 'origin'>;
  // An empty id stands for a point that isn't chosen yet. Without a usable query parameter, both
  // ends begin as a `MUFFE` without an id.
  const points: Points = {
    source: { type: start?.type ?? 'MUFFE', id: startId },
    target: { type: 'MUFFE', id: '' },
  };
  // The `keptAs` key contains the start id as well as the project, so forms begun from different
  // objects don't share a key.
  const form = useVersionedForm({
    values: { ...look, ...points },
    numbers: { rezizCount: fibreCountLimits },
    contract: CableLook,
    keptAs: `planned-cable:${projectId}/${startId}`,
    write,
    // `route` is declared further down because it depends on the form's values. This callback must
    // therefore not run during the `useVersionedForm` call itself, where reading `route` would
    // throw. Without a route it sends nothing.
    send: (input, then) => route && lay(route, input, then),
    nameOfCreated: ({ cableDesignation }) => cableDesignation,
    pathOfCreated: (answer) =>
      objectRoute(projectId, { kind: 'CableConnection', id: readAnswer(Created, answer).id }),
    onSaved() {
      // Returns to the object the user came from: `?kvz=7` leads to `splice-planning/kvz/7`.
      // Without a start, the cable list opens.
      const next = start ? `splice-planning/${start.kind}/${startId}` : 'network-planning/cables';
      // Replaces the history entry, so that the Back button doesn't return to the form of a cable
      // that is already laid.
      navigate(`${project}/${next}`, { replace: true });
    },
  });
  const { source, target } = form.values;
  // Recalculated on every render, so a change of either point immediately changes both the target
  // of the request and whether saving is possible.
  const route = routeCable(projectId, source, target);

  return (
    <CreationPage title="simplePlanning.addCable" list="cables">
      <p className="soft">
        {t('manualPlanning.reuseCable')}{' '}
        <Link to={`${project}/cables`}>{t('manualPlanning.actions.existing')}</Link>
      </p>
      <VersionedForm form={form} canSave={route !== undefined} disabledReason={t('planning.chooseFirst')}>
        <PointChoice
          legend={t('simplePlanning.sourcePoint')}
          projectId={projectId}
          point={source}
          onChange={(point) => form.change({ source: point })}
        />
        <PointChoice
          legend={t('simplePlanning.targetPoint')}
          projectId={projectId}
          point={target}
          onChange={(point) => form.change({ target: point })}
        />
        <DecimalField
          label={t('simplePlanning.capacity')}
          {...form.number('rezizCount')}
          suggestions={usualFibreCounts}
          hint={t('pop.twelveRezizHint')}
          required
        />
        <SecondCableNote projectId={projectId} between={[source, target]} />
        <CableLookFields color={form.text('cableColor')} designation={form.text('cableDesignation')} />
        <label>
          {t('description')}
          <TextArea {...form.text('cableNote')} rows={2} maxLength={4000} />
        </label>
      </VersionedForm>
    </CreationPage>
  );
}

interface PointChoiceProps {
  readonly legend: string;
  readonly projectId: string;
  readonly point: NetworkPoint;
  readonly onChange: (point: NetworkPoint) => void;
}

/**
 * Holds no state of its own: it reports each change as a complete new point, and the parent passes
 * it back. Choosing another type clears the id, since an id picked from one type's objects doesn't
 * fit another type. Picking an object keeps the type. `EndpointType.parse` throws on a value
 * outside the enumeration, so the options must stay within it.
 */
function PointChoice({ legend, projectId, point: { type, id }, onChange }: PointChoiceProps) {
  const { t } = useTexts();
  return (
    <fieldset className="stack cable-point">
      <legend>{legend}</legend>
      <label>
        {t('reziz.objectType')}
        <select
          value={type}
          onChange={({ target }) => onChange({ type: EndpointType.parse(target.value), id: '' })}
        >
          {Object.values(endpointTypes).map((option) => (
            <option key={option} value={option}>
              {t(`reziz.object.${option}`)}
            </option>
          ))}
        </select>
      </label>
      <ObjectTypePicker
        projectId={projectId}
        type={type}
        value={id}
        onChange={(objectId) => onChange({ type, id: objectId })}
      />
    </fieldset>
  );
}
