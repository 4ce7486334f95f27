// The device around the app: it drives the app through the same console that tests use.

// A real phone needs none drawn around the app.
const isPhone = matchMedia('(pointer: coarse)').matches && Math.min(screen.width, screen.height) < 600;
if (isPhone) location.replace(`/app${location.search}`);

const find = (id) => document.getElementById(id);
const device = find('device');
const frame = find('app');
const platform = () => frame.contentWindow?.__platform;

const LANGUAGES = {
  'en-US': 'English',
  'ar-EG': 'العربية',
  'ca-ES': 'Català',
  'cs-CZ': 'Čeština',
  'de-DE': 'Deutsch',
  'el-GR': 'Ελληνικά',
  'es-ES': 'Español',
  'fr-FR': 'Français',
  'he-IL': 'עברית',
  'hi-IN': 'हिन्दी',
  'hr-HR': 'Hrvatski',
  'hu-HU': 'Magyar',
  'id-ID': 'Bahasa Indonesia',
  'it-IT': 'Italiano',
  'ja-JP': '日本語',
  'kk-KZ': 'Қазақша',
  'ko-KR': '한국어',
  'nl-NL': 'Nederlands',
  'pl-PL': 'Polski',
  'pt-BR': 'Português (Brasil)',
  'pt-PT': 'Português (Portugal)',
  'ro-RO': 'Română',
  'ru-RU': 'Русский',
  'sr-RS': 'Српски',
  'sv-SE': 'Svenska',
  'th-TH': 'ไทย',
  'tr-TR': 'Türkçe',
  'vi-VN': 'Tiếng Việt',
  'zh-CN': '简体中文',
  'zh-TW': '繁體中文',
};
for (const [tag, name] of Object.entries(LANGUAGES)) find('language').add(new Option(name, tag));

/** Language and kind of device are what the app reads when it starts, so a change of either starts it anew. */
function start() {
  const facts = new URLSearchParams(location.search);
  if (find('language').value) facts.set('locales', find('language').value);
  if (find('tablet').checked) facts.set('isTablet', 'true');
  goHome(false);
  lock('all');
  frame.src = `/app?${facts}`;
}

/** Tells a freshly loaded app how its device stands. */
function settle() {
  const isTurned = device.classList.contains('turned');
  const isTablet = device.classList.contains('tablet');
  platform()?.setInsets?.({ top: isTurned && !isTablet ? 0 : 44, bottom: 20, left: 0, right: 0 });
  if (find('flight').checked) platform()?.setConnectivity?.({ isConnected: false, type: 'none', expensive: false });
}

function goHome(isAway) {
  find('launcher').hidden = !isAway;
  platform()?.setAppState?.(isAway ? 'background' : 'active');
}

function turn(isTurned) {
  device.classList.toggle('turned', isTurned);
  fitDevice();
  settle();
}

/** The device is drawn at its real size, or smaller where the window is: the whole of it is always in view. */
function fitDevice() {
  const { width, height } = device.parentElement.getBoundingClientRect();
  device.style.setProperty('--fit', '1');
  device.style.setProperty('--fit', String(Math.min(1, width / device.offsetWidth, height / device.offsetHeight)));
}

/** The app decides which way up it is, as on a phone; only where it leaves the choice the key turns the device. */
function lock(orientation) {
  find('rotate').disabled = orientation !== 'all';
  if (orientation !== 'all') turn(orientation === 'landscape');
}

async function fly(isFlying) {
  device.classList.toggle('flight', isFlying);
  platform()?.setConnectivity?.({ isConnected: !isFlying, type: isFlying ? 'none' : 'wifi', expensive: false });
  // Beside what the device says, the network is really gone.
  if (isFlying) {
    const answer = await fetch('/__control/fault', { method: 'POST', body: JSON.stringify({ drop: true }) });
    fly.fault = (await answer.json()).id;
  } else {
    await restoreNetwork();
  }
}

const restoreNetwork = () =>
  fly.fault && fetch(`/__control/fault?id=${fly.fault}`, { method: 'DELETE', keepalive: true });

/** Another tab takes the app over. It waits until the network, which is the same for all, is there again. */
function land({ detail }) {
  find('flight').checked = false;
  device.classList.remove('flight');
  detail.push(restoreNetwork());
}

find('back').onclick = () => (find('launcher').hidden ? platform()?.pressBack?.() : undefined);
find('home').onclick = () => goHome(find('launcher').hidden);
find('icon').onclick = () => goHome(false);
find('rotate').onclick = () => turn(!device.classList.contains('turned'));
find('flight').onchange = (event) => fly(event.target.checked);
find('language').onchange = start;
find('tablet').onchange = (event) => {
  device.classList.toggle('tablet', event.target.checked);
  fitDevice();
  start();
};
addEventListener('resize', fitDevice);
addEventListener('pagehide', restoreNetwork);
frame.addEventListener('leave', land);

// The app asks for an orientation as it would ask a phone.
addEventListener('message', ({ data, origin }) => {
  if (origin !== location.origin || !data?.orientationLock) return;
  lock(data.orientationLock);
});

for (const button of document.querySelectorAll('.accounts button')) {
  button.onclick = async () => {
    await navigator.clipboard?.writeText(button.textContent);
    button.classList.add('copied');
    setTimeout(() => button.classList.remove('copied'), 1200);
  };
}

/** The app's console appears once its first script has run; then the device follows what the app records. */
let settled;
setInterval(() => {
  const time = new Date().toTimeString().slice(0, 5);
  for (const clock of document.querySelectorAll('time')) clock.textContent = time;
  const console = platform();
  if (!console) return;
  if (settled !== console) {
    settled = console;
    settle();
  }
  const look = Object.assign(
    {},
    ...console.calls.filter((call) => call.operation === 'setStatusBar').map((call) => call.arguments[0]),
  );
  const isAway = !find('launcher').hidden;
  find('status').classList.toggle('light', isAway || look.style === 'light');
  find('status').classList.toggle('off', !isAway && look.hidden === true);
}, 250);

fitDevice();
start();
