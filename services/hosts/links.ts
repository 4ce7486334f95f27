import { route } from '../http/service';

// Where links in mails lead: the click is counted (see the control's log), then the browser goes on to what the link holds.
const redirect = (path: string) =>
  route('GET', path, ({ params }) => {
    const location = Buffer.from(params.destination ?? '', 'base64url').toString('latin1');
    return location ? { status: 302, headers: { location } } : undefined;
  });

export const links = [redirect('/click/:word/:destination'), redirect('/external/:word/:destination')];
