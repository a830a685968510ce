/*
 * Offers the two ways to start work: signing in with a login and password, or opening what is
 * already on the device. Both are only passed on to the callbacks.
 */
import type { FormEvent } from 'react';
import { TextField } from '../../src/core/ui/TextField.tsx';

interface Props {
  readonly onSignIn: (login: string, password: string) => void;
  /** Opens the vault of the device's last user, as a start without a network does. */
  readonly onContinue: () => void;
}

export function SignIn({ onSignIn, onContinue }: Props) {
  // Prevents the browser from submitting the form itself, which would reload the page. The names
  // read here must match those of the text fields.
  function submit(event: FormEvent<HTMLFormElement>) {
    event.preventDefault();
    const fields = new FormData(event.currentTarget);
    onSignIn(String(fields.get('login')), String(fields.get('password')));
  }

  return (
    <form className="panel" onSubmit={submit}>
      <h2>Nobody at work</h2>
      <TextField label="Login" name="login" defaultValue="crew1" autoComplete="username" />
      <TextField label="Password" name="password" type="password" autoComplete="current-password" />
      <div className="actions">
        <button type="submit" className="primary">
          Sign in
        </button>
        <button type="button" onClick={onContinue}>
          Go on without signing in
        </button>
      </div>
    </form>
  );
}
