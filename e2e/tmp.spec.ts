import { test } from '@playwright/test';
import { mountPage } from './mountPage';
test('v', async ({page})=>{
page.on('console', m => console.log('console', m.text())); page.on('pageerror', e => console.log('pageerror', e.message));
await mountPage(page, 'video', 'http://localhost:9077');
await page.waitForFunction(() => 'setVideo' in window);
const t=Date.now();
await page.evaluate((u) => window.setVideo({uri:u}), 'https://media.vyk.example/'+process.env.TALK+'/manifest.m3u8');
await page.waitForFunction(() => window.reports.some(r=>r[0]==='progress'));
console.log('first progress', Date.now()-t);
await page.waitForTimeout(1000);
await page.evaluate(()=>window.video.seek(200));
await page.waitForTimeout(2000);
await page.evaluate(()=>window.video.seek(30));
await page.waitForTimeout(1000);
console.log((await page.evaluate(()=>window.reports)).map(r=>JSON.stringify(r)).join('\n'));
await page.screenshot({path:'/tmp/v.png'});
});
