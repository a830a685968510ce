import type { ComponentProps, ReactNode } from 'react';
import { ErrorAlert } from '../core/ui/ErrorAlert.tsx';
import { canRepeat } from './canRepeat.ts';
import { SaveStatus } from './SaveStatus.tsx';
import type { ServerWriting } from './useServerWrite.ts';
import type { FormState } from './useVersionedForm.ts';
import { VersionedForm } from './VersionedForm.tsx';

interface Props {
  readonly form: FormState;
  readonly write: ServerWriting;
  readonly canSave?: boolean;
  readonly saveLabel?: string;
  readonly savedText?: string;
  readonly dialog?: ComponentProps<typeof VersionedForm>['dialog'];
  readonly children: ReactNode;
}

/** A form that offers to send again what the server couldn't take. */
export function RepeatableForm({ form, write, children, ...texts }: Props) {
  return (
    <VersionedForm
      form={form}
      {...texts}
      showError={(error) =>
        canRepeat(error) ? (
          <SaveStatus mutation={{ ...write, mutate: form.submit }} />
        ) : (
          <ErrorAlert error={error} />
        )
      }
    >
      {children}
    </VersionedForm>
  );
}
